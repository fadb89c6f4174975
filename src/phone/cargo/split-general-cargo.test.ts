import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { GeneralCargoApi } from "#services/units/general-cargo-api.ts";
import { yard } from "#yard";
import { SplitGeneralCargoDialog } from "./split-general-cargo-dialog.ts";

const rights: AccessRight[] = ["ZIB.WKD.SPLIT_GENERAL_CARGO"];
const confirmed = "zib.split-general-cargo.remaining-cargo-modal.footer-row.confirm";

async function scale() {
  const backend = yard({ rights });
  const app = drive({ send: backend.send });
  await app.open(SplitGeneralCargoDialog);
  const weights = () =>
    backend.terminal.units
      .filter(({ key }) => key.startsWith("GC-"))
      .map(({ additionalData }) => additionalData![0]!.value);
  const split = async (weight: string) => {
    await app.scan("GC-1");
    await app.type("weight", weight);
    await app.tap("split-cargo");
  };
  return { backend, app, weights, split };
}

test("the rest becomes a cargo of its own, with its own data and label, which can be printed again", async () => {
  const { backend, app, weights, split } = await scale();
  await split("500");
  expect([app.dialogs, app.toasts]).toEqual([
    ["split-general-cargo", "remaining-cargo-modal"],
    ["zib.saved"],
  ]);
  expect([app.textIn("weight"), app.textIn("pieces"), weights()]).toEqual([
    "300",
    "",
    ["500", "300"],
  ]);
  await app.type("weight", "290");
  await app.tap("confirm");
  const { key } = backend.terminal.units.at(-1)!;
  const label = `^XA^FO50,50^A0N,50,50^FD${key} 290 kg^FS^XZ`;
  expect([app.front, app.printed]).toEqual(["split-general-cargo", [label]]);
  expect(app.toasts).toContain(`${confirmed}.success.message`);
  expect([app.subTitle, app.textIn("general-cargo-scan"), app.textIn("weight")]).toEqual([
    "",
    "",
    "",
  ]);

  // Without a label of its own, the one before can still be printed again.
  backend.next(GeneralCargoApi.confirmRemainingGeneralCargo).answers({});
  await split("100");
  await app.tap("confirm");
  expect([app.front, app.toasts.at(-1)]).toEqual([
    "split-general-cargo",
    `${confirmed}.no-printing-values.message`,
  ]);
  app.openContextMenu();
  await app.chooseEntry("reprint-last-label");
  expect(app.printed).toEqual([label, label]);
});

test("a cargo whose split nobody has answered is split once", async () => {
  const { backend, app, weights, split } = await scale();
  backend.next(GeneralCargoApi.splitGeneralCargo).losesAnswer();
  await split("500");
  expect([app.front, app.control("weight").isReadonly]).toEqual(["split-general-cargo", true]);
  await app.tap("split-cargo");
  expect([app.front, weights()]).toEqual(["remaining-cargo-modal", ["500", "300"]]);
  backend.next(GeneralCargoApi.confirmRemainingGeneralCargo).losesAnswer();
  await app.tap("confirm");
  expect(app.control("weight").isReadonly).toBe(true);
  await app.tap("confirm");
  expect([app.front, app.printed.length]).toEqual(["split-general-cargo", 1]);
});

test("a refused split says why and can be corrected", async () => {
  const { app, weights, split } = await scale();
  await split("900");
  expect([app.toasts, app.textIn("weight"), weights()]).toEqual([
    ["GC-1 weighs 800 kg in all"],
    "900",
    ["800"],
  ]);
  await app.type("weight", "700");
  await app.tap("split-cargo");
  expect(weights()).toEqual(["700", "100"]);
});
