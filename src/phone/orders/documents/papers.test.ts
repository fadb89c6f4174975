/*
 * Drives the dialogs for documents, damages, ad hoc jobs and trailers against a simulated yard.
 * `driver` prepares one order and opens its detail dialog; the tests then operate controls by
 * their ids and compare toasts, the front dialog and the yard's data. Much of the work is in
 * repeated saves: calls are told beforehand to fail, to be refused or to lose their answer, and
 * the same button is tapped again. `backend.next` therefore has to come before the tap that it is
 * meant for.
 */
import { expect, test } from "vitest";
import { modelOf } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import type { DocumentationType } from "#services/basics.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { order } from "../../../../yard/first/orders.ts";
import { vin } from "../../../../yard/first/units.ts";
import { OrderDetailDialog } from "../../openers.ts";
import { OrderDamageDialog } from "./order-damage-dialog.ts";

/**
 * Builds a yard with a single order on the given unit. `neededDocuments` lists the documents that
 * this order asks for before it can end.
 */
async function driver(unit: string, neededDocuments?: DocumentationType[]) {
  const rights: AccessRight[] = ["ZIB.TRAILER_CHANGE", "ZIB.ORDER_DETAIL.BOOK_AD_HOC_JOBS"];
  const backend = yard({
    rights,
    change(terminal) {
      // The trailer test switches to TRL-2, so it is made free here.
      for (const one of terminal.units) if (one.key === "TRL-2") one.trailerStatus = "FREE";
      terminal.orders = [
        order({ key: "1", nr: "N1", unit, end: "B1", resource: "TRK-1", neededDocuments }),
      ];
    },
  });
  // The app gets the same rights as the yard, so that both sides agree on what the user may do.
  const app = drive({ send: backend.send, rights });
  await app.open(OrderDetailDialog);
  // Reads the yard anew at each call, so a test can compare after every step. The result is
  // undefined as long as the order has no documents.
  const stored = () =>
    backend.terminal.orders[0]?.documents?.map(({ documentationType, content, message }) => [
      documentationType,
      content,
      message,
    ]);
  return { app, backend, stored };
}

test("an order gets its signature, photos and code, each once, before it can end", async () => {
  const { app, backend, stored } = await driver(vin(1), ["SIGNATUR", "PHOTO", "TEXT"]);
  expect(app.controls("complete")).toEqual([]);
  await app.tap("process-detail-documentation-SIGNATUR");
  await app.type("order-signature-field", "data:,sign");
  // A signature alone is not enough: the recipient is required too.
  expect(app.control("order-signature-dialog-save").isEnabled).toBe(false);
  await app.type("order-signature-recipient", "Ann");
  await app.type("order-signature-additionalfield", "Fine");
  // The lost answer leaves the dialog open and locked. The second tap repeats the same request,
  // and one document is the result.
  backend.next(TransportOrderApi.createDocumentationForOrder).losesAnswer();
  await app.tap("order-signature-dialog-save");
  // Whoever changed it would store a second one.
  expect([app.front, app.control("order-signature-recipient").isReadonly]).toEqual([
    "order-signature-dialog",
    true,
  ]);
  await app.tap("order-signature-dialog-save");
  expect(stored()).toEqual([["SIGNATUR", "data:,sign", "Ann, Fine"]]);

  await app.tap("process-detail-documentation-PHOTO");
  for (const photo of ["data:,1", "data:,2", "data:,3"]) {
    app.photo = photo;
    await app.tap("order-pictures-add");
  }
  // Lets the first photo pass as usual, so that the refusal set up next meets the second one.
  backend.next(TransportOrderApi.createDocumentationForOrder);
  backend
    .next(TransportOrderApi.createDocumentationForOrder)
    .answers({ code: 500, message: "Too large" } as never);
  await app.tap("order-photo-dialog-save");
  expect([app.toasts, app.front]).toEqual([["Too large"], "order-photo-dialog"]);
  // This time an answer gets lost, which locks the photos and makes a third tap necessary. However
  // often a photo was sent, the order must hold each of the three once, in the order they were
  // taken.
  backend.next(TransportOrderApi.createDocumentationForOrder).losesAnswer();
  await app.tap("order-photo-dialog-save");
  expect(app.control("order-pictures").isReadonly).toBe(true);
  await app.tap("order-photo-dialog-save");
  expect(
    stored()
      ?.slice(1)
      .map(([, photo]) => photo),
  ).toEqual(["data:,1", "data:,2", "data:,3"]);

  await app.tap("process-detail-documentation-TEXT");
  // An empty scan must neither store anything nor close the dialog.
  await app.scan("");
  expect(app.front).toBe("order-barcode-dialog");
  backend.next(TransportOrderApi.createDocumentationForOrder).losesAnswer();
  await app.scan("4711");
  await app.tap("order-barcode-dialog-save");
  // One signature and three photos come first, so the code is the fifth entry. Its content is
  // undefined because the button repeated the scan of 4711 as it was, without an empty string.
  expect(stored()?.slice(4)).toEqual([["TEXT", undefined, "4711"]]);
  expect([app.toasts, app.control("complete").isEnabled]).toEqual([
    ["zib.order-documentation.created.toast"],
    true,
  ]);
});

test("a damage whose answer got lost can only be stored again as it was", async () => {
  const { app, backend, stored } = await driver(vin(1));
  // The dialog is opened directly, with a damage list that has no value; it treats this as an
  // empty list.
  await app.open(OrderDamageDialog, { orderKey: "1", orderDamages: modelOf(undefined) });
  await app.scan("D-1");
  backend.next(TransportOrderApi.createDocumentationForOrder).losesAnswer();
  await app.tap("order-damage-dialog-save");
  expect(app.control("order-damage-scan-input").isReadonly).toBe(true);
  await app.tap("order-damage-dialog-save");
  expect(stored()).toEqual([["DAMAGE", undefined, "D-1"]]);
});

test("chosen jobs are created once each, though one is refused at first", async () => {
  const { app, backend } = await driver(vin(1));
  app.openContextMenu();
  await app.chooseEntry("book-ad-hoc-jobs");
  await app.choose("available-jobs", "Charge the battery");
  await app.choose("available-jobs", "Wash");
  // The first create passes and the second fails, which keeps the dialog open with its picks for
  // another confirm.
  backend.next(JobApi.createJob);
  backend.next(JobApi.createJob).fails({ message: "No water" });
  await app.tap("confirm");
  expect(app.toasts).toEqual(["No water"]);
  await app.tap("confirm");
  expect(backend.terminal.jobs.slice(-2).map(({ jobType }) => jobType.code)).toEqual([
    "CHARGE",
    "WASH",
  ]);
  expect(app.front).toBe("detailorderdialog");
});

test("another trailer is taken, and the order shows it", async () => {
  const { app, backend } = await driver("TRL-1");
  app.openContextMenu();
  await app.chooseEntry("changetrailer-button");
  expect(app.chosen("available-trailer")).toEqual(["TRL-1"]);
  // The answer arrives but carries the type ERROR. It must count as a refusal: the message is
  // shown and the choice falls back to TRL-1.
  backend.next(TransportOrderApi.setAlternativeTrailer).answers({
    responsetype: "ERROR",
    message: "It is under repair",
  });
  await app.choose("available-trailer", "TRL-2");
  expect([app.toasts, app.chosen("available-trailer")]).toEqual([
    ["It is under repair"],
    ["TRL-1"],
  ]);
  await app.choose("available-trailer", "TRL-2");
  expect([app.front, app.ribbon?.title]).toEqual(["detailorderdialog", "TRL-2"]);
});
