import { expect, test } from "vitest";
import { topPopover } from "#platform/dialogs/surface.ts";
import { textOf } from "#platform/models/bound.ts";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { GeneralCargoApi } from "#services/units/general-cargo-api.ts";
import { yard } from "#yard";
import { ChangePositionDialog, SendMessageDialog } from "../openers.ts";
import { UserStatusDialog } from "../session/user-status-dialog.ts";
import { ReceiveGeneralCargoDialog } from "./receive-general-cargo-dialog.ts";

const receive = "ZIB.WKD.RECEIVE_GENERAL_CARGO";
const toast = (outcome: string) =>
  `zib.receive-general-cargo.footer-row.receive-and-print-label.${outcome}.message`;
const button = "receive-and-print-label";

async function ramp(...documents: string[]) {
  const rights = [receive, ...documents.map((one) => `${receive}.${one}`)] as AccessRight[];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(ReceiveGeneralCargoDialog);
  const takePhoto = async (place: string, photo: string) => {
    app.photo = photo;
    await app.tap(place);
  };
  const sign = async () => {
    await app.tap("drivers-signature-photo");
    await app.type("drivers-signature-photo-pad", "data:signature");
    await app.tap("drivers-signature-photo-take");
  };
  const addNumber = async (code: string, lead = false) => {
    await app.openTab("serial-number");
    await app.tap("add-serial-number");
    await app.scan(code);
    if (lead) await app.type("checkbox", true);
    await app.tap("save-buttons");
  };
  const numbers = () => app.rows("serial-number-list").map((row) => row.text("title" as never));
  const stored = (key: string) => {
    const { received } = backend.terminal.bookings.find((one) => one.key === key)!;
    const cargo = backend.terminal.units.find((one) => one.key === received?.unit);
    return { received, photos: cargo?.attachments?.map(({ imageCode }) => imageCode) };
  };
  return { backend, app, takePhoto, sign, addNumber, numbers, stored };
}

test("cargo comes with what the backend asks for, its number, signature, photo and label; the next one without its label", async () => {
  const { backend, app, takePhoto, sign, addNumber, stored } = await ramp("DRIVERS_SIGNATURE");
  expect([app.control("weight").isReadonly, app.control(button).isEnabled]).toEqual([true, false]);
  await app.scan("BK-100");
  expect([app.textIn("weight"), app.subTitle]).toEqual(["120", "BK-100"]);
  await app.type("weight", "125");
  await takePhoto("photos-sequence-add", "data:crate");
  await sign();
  await addNumber("S1", true);
  await app.openTab("cargo-info");
  await app.tap(button);

  expect(backend.sent(GeneralCargoApi.receiveGeneralCargo)).toEqual([
    {
      request: {
        key: "BK-100",
        additionalData: [{ key: "weight", value: "125" }],
        serialNumbers: [{ code: "S1", description: "", lead: true }],
        deliverersEmailAddress: "ramp@carrier.example",
        driversSignaturePhoto: { imageCode: "data:signature" },
      },
    },
  ]);
  const huKey = stored("BK-100").received!.unit;
  expect(backend.sent(GeneralCargoApi.uploadReceiveGeneralCargoPhotos)).toEqual([
    { huKey, request: { photos: [{ imageCode: "data:crate" }] } },
  ]);
  const label = `^XA^FO50,50^A0N,50,50^FD${huKey} 125 kg^FS^XZ`;
  expect([app.printed, app.toasts]).toEqual([[label], [toast("success")]]);
  expect([
    app.subTitle,
    app.textIn("general-cargo-scan"),
    app.textIn("weight"),
    app.control("drivers-signature-photo").isEmpty,
    app.controls("photos-sequence-further"),
    app.control(button).isEnabled,
  ]).toEqual(["", "", "", true, [], false]);

  await app.scan("BK-101");
  await app.tap(button);
  expect([app.printed.length, app.toasts]).toEqual([1, [toast("no-printing-values")]]);
  expect(stored("BK-101")).toMatchObject({
    received: { serialNumbers: [{ code: "P-7001" }, { code: "P-7002" }] },
    photos: [],
  });
  app.openContextMenu();
  await app.chooseEntry("reprint-last-label");
  expect(app.printed).toEqual([label, label]);
});

test("cargo after cargo is received, each with its label", async () => {
  const { app, backend } = await ramp();
  const keys = ["BK-201", "BK-202", "BK-203"];
  backend.change(({ bookings }) => {
    bookings.push(...keys.map((key) => ({ ...bookings[0]!, key })));
  });
  for (const key of keys) {
    await app.scan(key);
    await app.tap(button);
  }
  expect(app.printed).toHaveLength(3);
});

test("a role without further documents sees the cargo's data alone; the last label is there once there was one", async () => {
  const { app } = await ramp();
  for (const id of ["deliverers-email-address", "photos-sequence", "drivers-signature-photo"])
    expect(app.controls(id)).toEqual([]);
  app.openContextMenu();
  await app.chooseEntry("reprint-last-label");
  expect(app.toasts).toEqual([]);
});

test("a refused number leaves the cargo as it is; another cargo begins with its own data, the same one keeps what was entered", async () => {
  const { app, takePhoto, addNumber, numbers } = await ramp(
    "DRIVERS_LICENSE",
    "DELIVERERS_EMAIL_ADDRESS",
  );
  await takePhoto("photos-sequence-add", "data:before");
  await app.scan("BK-100");
  await takePhoto("drivers-license-photo", "data:license");
  await app.type("remark", "Wet");
  const form = () => [
    app.subTitle,
    app.textIn("remark"),
    app.textIn("deliverers-email-address"),
    app.controls("photos-sequence-further").length,
  ];
  const entered = ["BK-100", "Wet", "ramp@carrier.example", 1];
  expect(form()).toEqual(entered);
  for (const [code, refusal] of [
    ["BK-404", ["zib.receive-general-cargo.general-cargo-scan.not-found.message"]],
    ["BK-1", ["zib.receive-general-cargo.general-cargo-scan.ambiguous.message"]],
    ["BK-100", []],
  ] as const) {
    await app.scan(code);
    expect([app.toasts, form()]).toEqual([refusal, entered]);
  }
  await app.scan("BK-101");
  expect(form()).toEqual(["BK-101", "", "", 0]);
  await addNumber("N1");
  expect(numbers()).toEqual(["P-7001", "P-7002", "N1"]);
});

test("photos that don't get through are sent again for the cargo that they show, also by a device that can keep nothing; the label is printed meanwhile", async () => {
  const { backend, app, takePhoto, stored } = await ramp("DRIVERS_LICENSE");
  app.device.kept.add = () => Promise.reject(new Error("The disk is full"));
  await app.scan("BK-100");
  await takePhoto("photos-sequence-add", "data:crate");
  backend
    .every(GeneralCargoApi.uploadReceiveGeneralCargoPhotos)
    .fails({ message: "Store is full" });
  await app.tap(button);
  expect([app.popover, app.printed.length]).toEqual(["confirmation", 1]);
  await app.answer(true);
  await app.pass(60);
  expect(app.popover).toBe("confirmation");
  backend.heal(GeneralCargoApi.uploadReceiveGeneralCargoPhotos);
  await app.answer(true);
  expect([app.popover, app.printed.length, stored("BK-100").photos]).toEqual([
    undefined,
    1,
    ["data:crate"],
  ]);
  await app.scan("BK-101");
  await app.tap(button);
  expect(stored("BK-101").photos).toEqual([]);
});

test("photos are asked about wherever the user is by then, also after a restart, and by no tap that was meant for that page", async () => {
  const { backend, app, takePhoto, stored } = await ramp("DRIVERS_LICENSE");
  await app.scan("BK-100");
  await takePhoto("photos-sequence-add", "data:crate");
  const upload = backend.next(GeneralCargoApi.uploadReceiveGeneralCargoPhotos);
  const fail = upload.fails({ message: "Store is full" }).holds();
  await app.tap(button);
  await app.open(ChangePositionDialog);
  await app.pass(5);
  fail();
  await app.settle();
  const question = () => [app.front, app.popover, textOf(topPopover()?.view.header.description)];
  expect(question()).toEqual(["change-position-dialog", "confirmation", "BK-100\nStore is full"]);

  await app.tapUnseen("confirmation-no");
  await app.goBack();
  expect(app.popover).toBe("confirmation");
  await app.open(SendMessageDialog); // the office leads him elsewhere
  expect(question()).toEqual(["send-message-dialog", "confirmation", "BK-100\nStore is full"]);

  const next = drive({ send: backend.send, device: app.device });
  await next.open(ChangePositionDialog);
  expect(question()).toEqual(["change-position-dialog", "confirmation", "BK-100\nStore is full"]);
  await next.answer(true);
  expect([next.popover, stored("BK-100").photos]).toEqual([undefined, ["data:crate"]]);
});

test("what is read while photos go up is not read again behind them", async () => {
  const { backend, app, takePhoto, stored } = await ramp("DRIVERS_LICENSE");
  await app.scan("BK-100");
  await takePhoto("photos-sequence-add", "data:crate");
  const arrive = backend.next(GeneralCargoApi.uploadReceiveGeneralCargoPhotos).holds();
  await app.tap(button);
  await app.open(UserStatusDialog);
  const reads = () => backend.sent(ResourceApi.getUserInformation).length;
  expect(reads()).toBe(1);
  arrive();
  await app.settle();
  expect([reads(), stored("BK-100").photos]).toEqual([1, ["data:crate"]]);
});

test("after a lost answer the same cargo is sent once more and received once; nothing can be changed until then", async () => {
  const { backend, app, numbers } = await ramp();
  await app.scan("BK-101");
  backend.next(GeneralCargoApi.receiveGeneralCargo).losesAnswer();
  await app.tap(button);
  expect([app.control("weight").isReadonly, app.show(button, "description")]).toEqual([
    true,
    "form.unanswered",
  ]);
  await app.openTab("serial-number");
  expect(numbers().length).toBe(2);
  expect(app.control("add-serial-number").isEnabled).toBe(false);
  await app.openTab("cargo-info");
  const units = backend.terminal.units.length;
  await app.tap(button);
  expect([backend.terminal.units.length, app.toasts]).toEqual([
    units,
    [toast("no-printing-values")],
  ]);
  await app.scan("BK-100");
  expect([app.subTitle, app.control("weight").isReadonly]).toEqual(["BK-100", false]);
});

test("a code that is read while the cargo before is on its way begins the next one, with nothing of the first", async () => {
  const { backend, app } = await ramp();
  await app.scan("BK-100");
  await app.type("remark", "Wet");
  backend.next(GeneralCargoApi.receiveGeneralCargo).waits(5);
  await app.tap(button);
  expect(app.isLocked).toBe(true);
  app.scanNow("BK-101");
  await app.pass(5);
  expect([app.isLocked, app.subTitle, app.textIn("weight"), app.textIn("remark")]).toEqual([
    false,
    "BK-101",
    "800",
    "",
  ]);
});

test("while the next cargo is looked up, the one before is not received for it", async () => {
  const { backend, app } = await ramp();
  await app.scan("BK-100");
  const answer = backend.next(GeneralCargoApi.searchGeneralCargoReceive).holds();
  app.scanNow("BK-101");
  await app.settle();
  expect(app.control(button).isEnabled).toBe(false);
  answer();
  await app.settle();
  expect([app.subTitle, app.textIn("weight"), app.control("weight").isReadonly]).toEqual([
    "BK-101",
    "800",
    false,
  ]);
});

test("what the office refuses stays in the form, with the reason", async () => {
  const { backend, app } = await ramp();
  await app.scan("BK-100");
  backend.change(({ bookings }) => bookings.splice(0, 1));
  await app.tap(button);
  expect([app.toasts, app.textIn("weight"), app.control("weight").isReadonly]).toEqual([
    ["Booking BK-100 is unknown"],
    "120",
    false,
  ]);
});

test("of two equal serial numbers the tapped one is changed, and moves to the end", async () => {
  const { app, addNumber, numbers } = await ramp();
  for (const code of ["A", "B", "A"]) await addNumber(code);
  await app.tap("serial-number", 2);
  await app.type("serial-number-scan", "C");
  await app.tap("save-serial-number");
  expect(numbers()).toEqual(["A", "B", "C"]);
  await app.tap("serial-number", 1);
  await app.type("checkbox", true);
  await app.tap("save-serial-number");
  expect([numbers(), app.controls("serial-number").map((row) => row.get("tags" as never))]).toEqual(
    [
      ["A", "C", "B"],
      [[false], [false], [expect.objectContaining({ value: "zib.lead" })]],
    ],
  );
  await app.tap("serial-number", 0);
  await app.tap("delete-serial-number");
  expect([numbers(), app.front, app.toasts]).toEqual([["C", "B"], "receive-general-cargo", []]);
});
