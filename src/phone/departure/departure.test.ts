import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { Hold } from "#services/units/handling-units.ts";
import { yard } from "#yard";
import { HandlingUnitLeftScanDialog } from "./handling-unit-left-scan-dialog.ts";

const photos: AccessRight = "ZIB.YMT.HANDLINGUNIT_LEFT.PHOTOS";
const signature: AccessRight = "ZIB.YMT.HANDLINGUNIT_LEFT.SIGNATURE";
const [first, second] = ["WTARV000000000001", "WTARV000000000002"] as const;
const hold = (more: Partial<Hold> = {}): Hold => ({
  key: "H7",
  type: { code: "CUSTOMS", name: "Customs" },
  released: false,
  ...more,
});

/** Vehicle 1 has the given holds, vehicle 2 none. */
async function gate({ holds = [], more = [] }: { holds?: Hold[]; more?: AccessRight[] } = {}) {
  const rights: AccessRight[] = ["ZIB.YMT.HU_LEFT", ...more];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  const unit = backend.terminal.units.find(({ key }) => key === first)!;
  unit.holds = holds;
  await app.open(HandlingUnitLeftScanDialog);
  return { backend, app, unit };
}

test.each<[string, Hold[], toasts: string[], color: string, mayLeave: boolean]>([
  ["no hold", [], [], "success", true],
  [
    "two that only warn",
    [hold(), hold({ key: "H8" })],
    ["zib.setLeftPossibleUnreleasedHolds"],
    "warning",
    true,
  ],
  [
    "one that forbids it",
    [hold({ handlingUnitLeftAllowed: false })],
    ["zib.setLeftNotPossibleUnreleasedHolds"],
    "error",
    false,
  ],
  [
    "one that forbids it though released",
    [hold({ released: true, handlingUnitLeftAllowed: false })],
    ["zib.setLeftNotPossibleUnreleasedHolds"],
    "error",
    false,
  ],
])("%s", async (_, holds, toasts, color, mayLeave) => {
  const { app } = await gate({ holds });
  await app.scan(first);
  const open = holds.filter(({ released }) => !released).length;
  expect([
    app.toasts,
    app.show("holds", "title"),
    app.control("holds").get("highlightColor"),
  ]).toEqual([toasts, `zib.holdUnreleasedCount|${open}`, color]);
  expect(app.controls("hu-left")).toHaveLength(mayLeave ? 1 : 0);
});

test("what is said of one vehicle's holds does not stand over the next one", async () => {
  const { app } = await gate({ holds: [hold({ handlingUnitLeftAllowed: false })] });
  await app.scan(first);
  await app.goBack();
  expect(app.toasts).toEqual([]);
});

test("a search that is refused releases no hold", async () => {
  const { app, backend } = await gate({ holds: [hold({ handlingUnitLeftAllowed: false })] });
  await app.scan(first);
  void app.toasts;
  const refused = { code: 300, message: "The gate is being counted" };
  backend.next(HandlingUnitApi.searchHandlingUnitsLeft).answers(refused);
  await app.refresh();
  expect([app.toasts, app.controls("hu-left")]).toEqual([[refused.message], []]);
});

test("a hold that is placed between look and tap shows with the refusal, and what was entered stays", async () => {
  const { app, backend, unit } = await gate();
  await app.scan(first);
  await app.type("licensePlate", "TV 100");
  backend.change(() => {
    unit.holds = [hold({ handlingUnitLeftAllowed: false })];
  });
  backend.next(HandlingUnitApi.setHandlingUnitLeft).fails({ message: "Customs" });
  await app.tap("hu-left");
  expect([app.toasts, app.control("holds").get("highlightColor"), app.controls("hu-left")]).toEqual(
    [["Customs", "zib.setLeftNotPossibleUnreleasedHolds"], "error", []],
  );
  backend.change(() => {
    unit.holds = [];
  });
  await app.refresh();
  await app.tap("hu-left");
  expect(backend.sent(HandlingUnitApi.setHandlingUnitLeft).at(-1)?.request).toMatchObject({
    additionalDataValues: [{ key: "licensePlate", value: "TV 100" }],
  });
});

test("mandatory fields hold the departure back, also while they are still on their way", async () => {
  const { app, backend, unit } = await gate({ more: [signature] });
  backend.next(HandlingUnitApi.getAdditionalData).waits(5);
  await app.scan(first);
  expect(app.control("hu-left").isEnabled).toBe(false);
  await app.pass(5);
  await app.tap("hu-left");
  expect([app.front, unit.handlingUnitStatus]).toEqual(["handlingunit-left-dialog", "ON_TERMINAL"]);
  await app.type("licensePlate", "TV 100");
  await app.tap("hu-left");
  expect([app.front, app.toasts, unit.handlingUnitStatus]).toEqual([
    "handlingunit-left-scan-dialog",
    [`zib.handlingUnitSetLeftSuccessfully|${first}`],
    "LEFT",
  ]);
  expect(backend.sent(HandlingUnitApi.setHandlingUnitLeft)).toEqual([
    {
      key: first,
      request: {
        signature: "",
        additionalDataValues: [{ key: "licensePlate", value: "TV 100" }],
      },
    },
  ]);
  expect(backend.sent(HandlingUnitApi.addAttachments)).toEqual([]);
});

test("photos follow an accepted departure; refused, they go again without it while the next vehicle leaves", async () => {
  const { app, backend } = await gate({ more: [photos] });
  backend.next(HandlingUnitApi.setHandlingUnitLeft).fails({ message: "The gate is closed" });
  backend.next(HandlingUnitApi.addAttachments).fails({ message: "Too large" });
  await app.scan(second);
  app.photo = "data:image/jpeg;base64,rear";
  await app.tap("photos-add");
  await app.type("licensePlate", "TV 100");
  await app.tap("hu-left");
  expect([app.toasts, backend.sent(HandlingUnitApi.addAttachments)]).toEqual([
    ["The gate is closed"],
    [],
  ]);
  await app.tap("hu-left");
  expect([app.front, app.title]).toEqual(["handlingunit-left-scan-dialog", "photos.sendAgain"]);
  await app.answer(true);
  await app.scan(first);
  await app.type("licensePlate", "TV 200");
  await app.tap("hu-left");
  expect(backend.sent(HandlingUnitApi.setHandlingUnitLeft)).toHaveLength(3);
  const attached = [first, second].map(
    (vehicle) => backend.terminal.units.find(({ key }) => key === vehicle)?.attachments,
  );
  expect(attached).toEqual([undefined, [{ imageCode: "data:image/jpeg;base64,rear" }]]);
});

test("after a lost answer the departure goes again as it was, and its photos are there once", async () => {
  const { app, backend, unit } = await gate({ more: [photos] });
  await app.scan(first);
  app.photo = "data:image/jpeg;base64,rear";
  await app.tap("photos-add");
  await app.type("licensePlate", "TV 100");
  backend.next(HandlingUnitApi.setHandlingUnitLeft).losesAnswer();
  await app.tap("hu-left");
  expect([
    app.control("licensePlate").isReadonly,
    app.controls("photos-add").some((add) => add.isEnabled),
  ]).toEqual([true, false]);
  backend.next(HandlingUnitApi.addAttachments).losesAnswer();
  await app.tap("hu-left");
  await app.pass(30);
  expect([app.front, unit.attachments?.length]).toEqual(["handlingunit-left-scan-dialog", 1]);
});
