import { expect, test } from "vitest";
import { app as layer } from "#platform/app.ts";
import { MemoryStore } from "#platform/offline/memory-store.ts";
import { drive } from "#platform/testing/drive.ts";
import { CrossCheckApi } from "#services/parts/cross-check-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { CrossCheckDialog } from "./cross-check-dialog.ts";

const rights: AccessRight[] = ["ZIB.CROSS_CHECK"];
const title = (name: string) => `zib.cross-check-${name}.card.title`;

/** Three packages wait: MOVRA-1 with VDA-4711, MOVRA-2 with GTL-4712, MOVRA-3 with VDA-4713. */
async function checker() {
  const backend = yard({ rights });
  const device = { storage: new Map<string, string>(), kept: new MemoryStore() };
  const app = drive({ send: backend.send, rights, device });
  await app.open(CrossCheckDialog);
  /** Verdict, MOVRA label, announced and scanned part number, and what the field asks for. */
  const card = () => {
    if (!app.controls("verdict").length) return;
    const shown = ["movra", "expected-part-number", "scanned-part-number"].map((id) =>
      app.show(id),
    );
    return [app.show("verdict", "title"), ...shown, app.show("scan-movra-partnumber", "label")];
  };
  const checked = () =>
    backend.terminal.parts.packages.filter((one) => one.isChecked).map(({ barcode }) => barcode);
  const override = async (pin: string) => {
    app.openContextMenu();
    await app.chooseEntry("override-cross-check");
    await app.choose("reason", "zib.barcode-not-readable.title");
    await app.type("pin", pin);
    await app.tap("confirm");
  };
  return { backend, app, device, card, checked, override };
}
const any = "MOVRA/VDA/GTL";

test("labels pair in either order; one that can't be read in between loses nothing", async () => {
  const { backend, app, card, checked } = await checker();
  await app.scan("?");
  expect([card(), app.sounds, app.toasts]).toEqual([
    undefined,
    ["ALARM"],
    ["This is no label of a package"],
  ]);

  await app.typeCode("scan-movra-partnumber", "MOVRA-1");
  expect(card()).toEqual([title("next-scan.part-number"), "MOVRA-1", "4711", "-", "VDA"]);
  await app.scan("?");
  expect([card()?.[0], app.sounds]).toEqual([title("next-scan.part-number"), ["ALARM"]]);
  await app.scan("VDA-4711");
  expect(card()).toEqual([title("success"), "MOVRA-1", "4711", "4711", any]);
  expect(backend.sent(CrossCheckApi.crossCheckScan).at(-1)?.crossCheckRequest).toEqual({
    barcode: "VDA-4711",
    manualInput: false,
    firstScanType: "MOVRA",
    firstBarcode: "MOVRA-1",
    firstManualInput: true,
  });

  backend.next(CrossCheckApi.crossCheckScan).fails({ message: "Closed" });
  await app.scan("GTL-4712");
  expect([card(), app.toasts]).toEqual([undefined, ["Closed"]]);
  await app.scan("GTL-4712");
  expect(card()).toEqual([title("next-scan.movra"), "", "", "4712", "MOVRA"]);
  await app.scan("MOVRA-3");
  expect([card(), app.sounds]).toEqual([
    [title("error"), "MOVRA-3", "4713", "4712", any],
    ["ALARM"],
  ]);
  // The pair is closed: the next label begins a new one.
  await app.scan("MOVRA-2");
  await app.scan("GTL-4712");
  expect(checked()).toEqual(["MOVRA-1", "MOVRA-2"]);

  await app.tap("remaining-packages");
  expect(["MOVRA-2", "MOVRA-3"].map((code) => app.controls(`item-card-${code}`).length)).toEqual([
    0, 1,
  ]);
  await app.goBack();
  await app.scan("MOVRA-3");
  await app.scan("VDA-4713");
  const isComplete = () => app.controls("position-complete-empty-state").length;
  expect([card()?.[0], isComplete(), app.controls("checked-packages")]).toEqual([
    title("success"),
    1,
    [],
  ]);
  await app.scan("?");
  expect(isComplete()).toBe(1);
});

test("quick scans are paired in their order, also when the first answer is slow", async () => {
  const { backend, app, card, checked } = await checker();
  const answer = backend.next(CrossCheckApi.crossCheckScan).holds();
  app.scanNow("MOVRA-1");
  app.scanNow("VDA-4711");
  await app.settle();
  expect(card()).toBeUndefined();
  answer();
  await app.settle();
  expect(checked()).toEqual(["MOVRA-1"]);
});

test("packages of one part carry the same label: each is checked, also those read while the line was away", async () => {
  const { backend, app, checked } = await checker();
  for (const one of backend.terminal.parts.packages)
    Object.assign(one, { partNumber: "4711", labelType: "VDA" });
  backend.next(CrossCheckApi.crossCheckScan).neverArrives();
  await app.scan("MOVRA-1");
  for (const code of ["VDA-4711", "MOVRA-2", "VDA-4711"]) app.scanNow(code);
  await app.pass(3);
  expect(checked()).toEqual(["MOVRA-1", "MOVRA-2"]);
  for (const code of ["VDA-4711", "MOVRA-3"]) await app.scan(code);
  expect(checked()).toHaveLength(3);
});

test("who reads the right label at once behind a wrong one is not told to read the wrong one again", async () => {
  const { app, checked } = await checker();
  for (const code of ["MOVRA-1", "?", "VDA-4711", "MOVRA-2"]) {
    app.scanNow(code);
    await app.settle();
  }
  expect([checked(), app.toasts]).toEqual([["MOVRA-1"], []]);
});

test("a label that is read again out of doubt, since the line has gone meanwhile, is still that of its package", async () => {
  const { backend, app, checked } = await checker();
  backend.next(CrossCheckApi.crossCheckScan).neverArrives();
  for (const code of ["MOVRA-1", "VDA-4711"]) app.scanNow(code);
  await app.settle();
  for (const code of ["VDA-4711", "MOVRA-2", "GTL-4712"]) app.scanNow(code);
  await app.pass(5);
  expect(checked()).toEqual(["MOVRA-1", "MOVRA-2"]);
});

test("a PIN lets a package pass without its second label, and is written down nowhere", async () => {
  const { backend, app, device, card, checked, override } = await checker();
  const menuEntry = () => {
    app.openContextMenu();
    return app.contextMenu;
  };
  expect(menuEntry()?.entries).toEqual(["override-cross-check"]);
  await app.scan("MOVRA-1");
  await app.scan("VDA-4713");
  expect(card()?.[0]).toBe(title("error"));

  await override("1111");
  expect([app.front, app.toasts]).toEqual(["cross-check-scan-override-dialog", ["Wrong PIN"]]);
  backend.next(CrossCheckApi.crossCheckScan).losesAnswer();
  await app.type("pin", "2580");
  await app.tap("confirm");
  await app.tap("confirm");
  expect([app.front, card(), checked()]).toEqual([
    "cross-check-dialog",
    [title("success"), "MOVRA-1", "4711", "-", any],
    ["MOVRA-1"],
  ]);
  expect(backend.sent(CrossCheckApi.crossCheckScan).at(-1)?.crossCheckRequest).toEqual({
    manualInput: true,
    firstScanType: "MOVRA",
    firstBarcode: "MOVRA-1",
    overrideReason: "BARCODENOTREADABLE",
  });
  const { records } = device.kept;
  const written = [...device.storage.values(), ...records.values(), ...layer.logLines, backend.log];
  // Ids that the layer makes may hold the same four digits.
  expect(JSON.stringify(written)).not.toMatch(/[^-\w]2580[^-\w]/);
});

test("while a scan is at work, nobody confirms the package that is about to leave the card", async () => {
  const { backend, app, card, override } = await checker();
  await app.scan("MOVRA-1");
  const answer = backend.next(CrossCheckApi.crossCheckScan).holds();
  app.scanNow("MOVRA-2");
  await app.settle();
  app.openContextMenu();
  await app.chooseEntry("override-cross-check");
  expect([app.front, app.sounds]).toEqual(["cross-check-dialog", ["ERROR"]]);
  answer();
  await app.settle();
  await override("2580");
  expect(card()?.slice(0, 2)).toEqual([title("success"), "MOVRA-2"]);
});
