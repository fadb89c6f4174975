import { expect, test } from "vitest";
import { textOf } from "#platform/models/bound.ts";
import { type Driver, drive } from "#platform/testing/drive.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import type { Terminal } from "../../../../yard/terminal.ts";
import phone from "../../../texts/phone/en.json";
import shared from "../../../texts/shared/en.json";
import {
  CurrentDeliveriesDialog,
  ResourceActionOverviewDialog,
  SelectLoadingSiteGroupDialog,
} from "../../openers.ts";
import { hasOtherSlots, slotColor, slotDescription } from "./slots.ts";

/** Somebody at a loading site. */
function loader({
  flags = [],
  change,
}: {
  flags?: FeatureFlag[];
  change?: (terminal: Terminal) => void;
} = {}) {
  const rights: AccessRight[] = ["ZIB.LOADINGSITE"];
  const backend = yard({ rights, flags, change });
  const app = drive({ send: backend.send, rights, flags, catalogues: [phone, shared] });
  return { backend, app };
}
const none = {
  euroPalletsQuantity: 0,
  halfPalletsQuantity: 0,
  chepPalletsQuantity: 0,
  lprPalletsQuantity: 0,
  disposablePalletsQuantity: 0,
};
const euro = (euroPalletsQuantity: number) => ({ ...none, euroPalletsQuantity });

/** At a truck that is being unloaded, and whose pallets are counted then. */
async function unloader() {
  const all = loader({
    flags: ["PALLETBALANCE"],
    change: ({ deliveries }) => {
      const truck = deliveries.find(({ key }) => key === "DL-2")!;
      truck.deliveryState = "ACTIONINPROGRESS";
      truck.actions[0]!.actionState = "INPROGRESS";
    },
  });
  await all.app.open(CurrentDeliveriesDialog);
  await all.app.scan("DL-2");
  return all;
}

test.each<[string, (app: Driver) => Promise<void>]>([
  ["the same press", (app) => app.tap("complete-action")],
  ["a look", (app) => app.refresh()],
  [
    "the way out and in again",
    async (app) => {
      await app.goBack();
      await app.scan("DL-2");
    },
  ],
])("pallets are counted although the end of the action got no answer: %s", async (_, goOn) => {
  const { backend, app } = await unloader();
  backend.next(DeliveryApi.deliveryActionCompleted).losesAnswer();
  await app.tap("complete-action");
  await goOn(app);
  expect(app.dialogs).toEqual(["pallet-unloading-dialog"]);
  expect(backend.sent(DeliveryApi.deliveryActionCompleted)).toHaveLength(1);
});

test("pallets are counted once, whatever is corrected on the way and lost on the line", async () => {
  const { backend, app } = await unloader();
  await app.tap("complete-action");
  expect(app.dialogs).toEqual(["pallet-unloading-dialog"]);

  await app.type("europallet-pallet-unloaded", "20");
  await app.tap("create");
  expect(app.textIn("pallets-loading-customer")).toBe("Customer 1");
  await app.type("pallets-loading-euro-quantity", "8");
  await app.tap("loading-other");
  await app.tapAgain("loading-other"); // it stands where the finger is, for the next customer
  await app.type("pallets-loading-customer", "Miller");
  await app.type("pallets-loading-euro-quantity", "7");
  await app.tap("pallets-security");
  await app.goBack();
  await app.type("pallets-loading-euro-quantity", "6");
  await app.tap("pallets-security");
  await app.type("first-load-security", "2");
  await app.tap("pallet-balance-action");
  expect(app.show("euro-pallets-input")).toBe("4");

  backend.isReachable = false;
  await app.tap("pallets-balance-complete");
  // Whoever counted anew would send a second balance.
  expect([app.front, app.control("pallets-balance-correct").isEnabled]).toEqual([
    "pallet-balance-dialog",
    false,
  ]);
  backend.isReachable = true;
  await app.goBack();
  await app.goBack();
  expect(app.control("pallets-loading-euro-quantity").isReadonly).toBe(true);
  await app.tap("pallets-security");
  await app.tap("pallets-balance-complete");
  expect(backend.terminal.palletBalances).toEqual([
    {
      action: "A1",
      delivery: null,
      palletBalance: {
        unloadedPallets: euro(20),
        loadedPallets: [
          { ...euro(8), customer: "Customer 1" },
          { ...euro(6), customer: "Miller" },
        ],
        loadSecurityPallets: euro(2),
      },
    },
  ]);
  expect([app.dialogs, app.toasts]).toEqual([
    ["current-deliveries-dialog"],
    ["Pallet balance saved"],
  ]);
});

// ---- Slots and locks

const until = "2027-01-01T12:00:00Z";
test.each([
  [{ slots: 4 }, false, undefined, "Slots: Planned 4, Current 4"],
  [{ slots: 4, currentSlots: 4 }, false, undefined, "Slots: Planend 4, Current 4"],
  [{ slots: 4, currentSlots: 6 }, true, "green", "Slots: Planend 4, Current 6"],
  [{ slots: 4, currentSlots: 2 }, true, "dark-orange", "Slots: Planend 4, Current 2"],
  [
    { slots: 4, currentSlots: 0, currentSlotsUntil: until },
    true,
    "red",
    "Slots: Planned 4, Current 0 (until",
  ],
  [{ slots: 0, currentSlots: 0 }, false, "red", "Slots: Planend 0, Current 0"],
  [{ currentSlots: 2 }, false, undefined, "Current 2"],
])("a site with %j", (fields, isHighlighted, color, description) => {
  loader();
  const site = { code: "D1", ...fields };
  expect([hasOtherSlots(site), slotColor(site)]).toEqual([isHighlighted, color]);
  expect(textOf(slotDescription(site))).toContain(description);
});

test("a site takes fewer trucks for a while, and whole sites are locked and unlocked", async () => {
  const { backend, app } = loader();
  const site = () => backend.terminal.loadingSites[0]!;
  await app.open(SelectLoadingSiteGroupDialog);
  await app.tap("loadingsite-group");
  await app.tap("loadingsite");
  expect(app.textIn("loadingsite-newcurrentslots")).toBe("2");
  for (const [typed, isValid] of [
    ["", false],
    ["0", true],
  ] as const) {
    await app.type("loadingsite-newcurrentslots", typed);
    expect(app.control("loadingsite-save").isEnabled).toBe(isValid);
  }
  await app.type("loadingsite-reason", "Ramp broken");
  await app.tap("loadingsite-save");
  expect(site()).toMatchObject({ currentSlots: 0, currentSlotsReason: "Ramp broken" });
  expect([app.toasts, app.control("loadingsite").get("highlightColor")]).toEqual([
    ["Number of slots changed"],
    "red",
  ]);

  for (const lock of [true, false]) {
    await app.open(SelectLoadingSiteGroupDialog);
    app.openContextMenu();
    await app.chooseEntry(lock ? "lock-loading-sites" : "unlock-loading-sites");
    expect(app.control("loadingsite-group").get("highlightColor")).toBe(
      lock ? "neutral" : "warning",
    );
    await app.tap("loadingsite-group");
    await app.choose("loadingsite-list", "Dock 1");
    await app.tap("select-multi-loading-sites");
    expect([site().isLocked, app.dialogs, app.toasts]).toEqual([
      lock,
      ["select-loadingsite-group-dialog"],
      [lock ? "Loading sites locked" : "Loading sites unlocked"],
    ]);
  }
});

// ---- Cranes and forklifts

test("a recorded time is overwritten only after a question", async () => {
  const { backend, app } = loader();
  const recording = () =>
    backend.terminal.deliveries.find(({ key }) => key === "DL-3")!.resourceActions![0]!;
  const buttons = () =>
    ["resource-action-stop-action", "resource-action-start-action"].map(
      (id) => app.control(id).isEnabled,
    );
  await app.open(ResourceActionOverviewDialog, { delivery: "DL-3" });
  expect(buttons()).toEqual([true, false]);
  await app.tap("resource-action-stop-action");
  const { actualStart, actualEnd } = recording();
  expect([!!actualEnd, app.popover, buttons()]).toEqual([true, undefined, [true, true]]);

  await app.tap("resource-action-start-action");
  await app.tap("resourceaction-popover-deny");
  expect(recording()).toMatchObject({ actualStart, actualEnd });
  await app.tap("resource-action-start-action");
  await app.tap("resourceaction-popover-confirm");
  expect([recording().actualEnd, buttons()]).toEqual([undefined, [true, false]]);

  const colleagues = "2027-01-01T07:00:00Z";
  backend.change(() => {
    recording().actualEnd = colleagues;
  });
  await app.tap("resource-action-stop-action");
  expect([recording().actualEnd, app.popover]).toEqual([colleagues, "resourceaction-stop-popover"]);
});
