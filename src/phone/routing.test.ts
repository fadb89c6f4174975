import { expect, test, vi } from "vitest";
import {
  type Action,
  dialogView,
  localStorageValue,
  openDialog,
  requestModel,
  setLocalStorageValues,
  showToast,
} from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { Refusal, ScriptedBackend } from "#platform/testing/script.ts";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation, ResourceStatus } from "#services/resources/resources.ts";
import type { AccessRight } from "#services/session/session.ts";
import {
  afterAssignRouting,
  afterCancelOrderRouting,
  goToWorkHome,
  menuCallOrderRouting,
  openDialogForResourceStatus,
  refreshOnResourceInformationUpdate,
} from "./routing.ts";

vi.mock("./openers.ts", async (original) =>
  (await import("#library/shell/testing/named-dialogs.ts")).namedDialogs(await original()),
);

const order = (key: string, more: Partial<Order> = {}): Order => ({
  key,
  nr: key,
  status: "assigned",
  ...more,
});

interface World {
  information?: ResourceInformation | null | Refusal;
  orders?: Order[];
  rights?: readonly AccessRight[];
  stored?: Record<string, unknown>;
}
/** Runs the action in a dialog "here" that was opened from "before". */
async function lead(
  action: Action,
  { information = {}, orders = [], rights, stored = {} }: World = {},
) {
  const backend = new ScriptedBackend({
    getResourceInformation: information,
    getAssignedOrders: orders,
    getPositionScanInformation: { lanes: [] },
    logout: null,
  });
  const app = drive({ send: backend.send, rights });
  await app.run(setLocalStorageValues(stored));
  await app.open(() => dialogView({ id: "before", header: {} }));
  await app.run(openDialog({ dialog: () => dialogView({ id: "here", header: {} }) }));
  await app.run(action);
  expect(app.errors).toEqual([]);
  return Object.assign(app, { backend });
}

// The same status leads to different places, by where the user comes from.
const states: [status: ResourceStatus, orders: number][] = [
  ["WAITING", 0],
  ["PAUSED", 1],
  ["SELECTION", 0],
  ["FREE", 0],
  ["BUSY", 1],
  ["BUSY", 2],
];
const [start, endBreak, endWait] = ["start-dialog", "EndBreakDialog", "EndWaitDialog"];
const [detail, list] = ["OrderDetailDialog", "AssignedOrdersDialog"];
const best: readonly AccessRight[] = ["ZIB.ZJ.BEST_ORDER"];
test.each<
  [
    from: string,
    action: (resourceInformation: ResourceInformation) => Action,
    rights: readonly AccessRight[],
    dialogs: string[],
  ]
>([
  ["home", () => goToWorkHome, [], [endWait, endBreak, start, start, start, start]],
  ["home, best order", () => goToWorkHome, best, [endWait, endBreak, list, list, detail, detail]],
  ["status", openDialogForResourceStatus, [], [endWait, endBreak, list, list, detail, detail]],
  [
    "assignment",
    (resourceInformation) => afterAssignRouting({ assignResult: "ASSIGNED", resourceInformation }),
    [],
    [start, start, "before", start, detail, list],
  ],
  [
    "called from the menu",
    (resourceInformation) => menuCallOrderRouting({ resourceInformation }),
    [],
    [list, endBreak, "FreeLoadOrdersDialog", list, detail, list],
  ],
])("%s", async (_, action, rights, dialogs) => {
  const reached: unknown[] = [];
  for (const [resourceStatus, count] of states) {
    const orders = [order("1"), order("2")].slice(0, count);
    const information = { resourceStatus, assignedOrders: orders };
    const app = await lead(action(information), { information, orders, rights });
    reached.push(app.dialogs.join(" "));
  }
  expect(reached).toEqual(dialogs);
});

test.each<[what: string, orders: Order[], dialog: string, parameter: object]>([
  ["the order shown last", [order("1"), order("2")], detail!, { orderKey: "2" }],
  ["the first when that one is gone", [order("1")], detail!, { orderKey: "1" }],
  [
    "an order to be shown in the list",
    [order("1", { orderDisplayOptions: ["SHOWINLIST"] })],
    list!,
    {},
  ],
  [
    "a position scan",
    [order("1", { orderType: { orderMask: "POSITIONSCAN" } })],
    "PositionScanDialog",
    {
      direction: null,
      startSlot: null,
      maxSlot: null,
      positionScanInfo: { lanes: [] },
      order: "1",
    },
  ],
])("the current order: %s", async (_, orders, dialog, parameter) => {
  const stored = { currentOrderDetailKey: "2" };
  const app = await lead(goToWorkHome, { orders, rights: best, stored });
  expect([app.dialogs, JSON.parse(app.title)]).toEqual([[dialog], parameter]);
});

test("without an answer an assignment has failed, and the office's words come before ours", async () => {
  const toasts = async (...[answer]: Parameters<typeof afterAssignRouting>) =>
    (await lead(afterAssignRouting(answer))).toasts;
  expect(await toasts(null)).toEqual(["zib.orderNotAssigned"]);
  expect(await toasts({ assignResult: "LOADED", assignResultDisplay: "On board" })).toEqual([
    "On board",
  ]);
});

test.each<[what: string, world: World, reached: string, toasts: string[], isPaused?: boolean]>([
  [
    "a status that it keeps",
    { information: { resourceStatus: "BUSY" } },
    "before here",
    ["refreshed"],
  ],
  [
    "kept, without refresh",
    {
      information: { resourceStatus: "BUSY" },
      rights: ["ZIB.UPDATE_RESOURCE_INFORMATION.NO_REFRESH"],
    },
    "before here",
    [],
  ],
  ["another status", { information: { resourceStatus: "PAUSED" } }, endBreak!, [], true],
  [
    "another, without change",
    {
      information: { resourceStatus: "PAUSED" },
      rights: ["ZIB.UPDATE_RESOURCE_INFORMATION.NO_CHANGE_USECASE"],
    },
    "before here",
    [],
  ],
  [
    "no updates at all",
    {
      information: null,
      rights: ["ZIB.UPDATE_RESOURCE_INFORMATION.NO_UPDATE"],
      stored: { needsResource: true },
    },
    "before here",
    [],
  ],
  [
    "no resource any more",
    { information: null, stored: { needsResource: true } },
    "logindialog",
    ["zib.resourceWithdrawn"],
  ],
  [
    "no resource any more, as he has asked",
    { information: null, stored: { needsResource: true, "logout.request": true } },
    "logindialog",
    ["zib.noResourceAndLogoutRequest"],
  ],
  ["none needed", { information: null, stored: { needsResource: false } }, "before here", []],
  [
    "an answer that failed",
    { information: new Refusal("Later"), stored: { needsResource: true } },
    "before here",
    ["Later"],
  ],
])("a pushed change: %s", async (_, world, reached, toasts, isPaused) => {
  const update = refreshOnResourceInformationUpdate(
    ["BUSY", "FREE"],
    showToast({ message: "refreshed" }),
  );
  const stored = { ispaused: undefined, needsResource: undefined, ...world.stored };
  const app = await lead(update, { ...world, stored });
  expect([app.dialogs.join(" "), app.toasts]).toEqual([reached, toasts]);
  expect(localStorageValue("ispaused").value).toBe(isPaused);
});

test.each<
  [
    what: string,
    answer: Parameters<typeof afterCancelOrderRouting>[0],
    rights: AccessRight[],
    reached: string,
    reads: number,
  ]
>([
  ["paused", { resourceInformation: { resourceStatus: "PAUSED" } }, [], endBreak!, 1],
  ["orders left", { resourceInformation: { assignedOrders: [order("1")] } }, [], "before here", 2],
  [
    "orders left, no calls",
    { resourceInformation: { assignedOrders: [order("1")] } },
    ["ZIB.NO_AUTOMATIC_CALL"],
    start!,
    1,
  ],
  ["no answer", null, ["ZIB.NO_AUTOMATIC_CALL"], "before here", 2],
])("after a cancel: %s", async (_, answer, rights, reached, reads) => {
  const orders = requestModel(ResourceApi.getAssignedOrders({}));
  const app = await lead([], { rights });
  let held = orders;
  await app.open((values: { orders: typeof orders }) => {
    values.orders = orders;
    held = values.orders;
    return dialogView({ id: "here", header: {} });
  });
  await app.run(afterCancelOrderRouting(answer, held));
  expect([app.dialogs.join(" "), app.backend.sent("getAssignedOrders").length]).toEqual([
    reached.replace("before ", ""),
    reads,
  ]);
});
