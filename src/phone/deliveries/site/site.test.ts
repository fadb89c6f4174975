import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import type { Terminal } from "../../../../yard/terminal.ts";
import phone from "../../../texts/phone/en.json";
import shared from "../../../texts/shared/en.json";
import { CurrentDeliveriesDialog } from "../../openers.ts";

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

test("pallets are counted once, whatever is corrected on the way and lost on the line", async () => {
  const { backend, app } = loader({
    flags: ["PALLETBALANCE"],
    change: ({ deliveries }) => {
      const truck = deliveries.find(({ key }) => key === "DL-2")!;
      truck.deliveryState = "ACTIONINPROGRESS";
      truck.actions[0]!.actionState = "INPROGRESS";
    },
  });
  await app.open(CurrentDeliveriesDialog);
  await app.scan("DL-2");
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
  expect(app.front).toBe("pallet-balance-dialog");
  backend.isReachable = true;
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
