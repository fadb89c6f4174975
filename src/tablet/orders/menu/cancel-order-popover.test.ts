import { expect, test } from "vitest";
import { openPopover, setLocalStorageValues, showToast } from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import type { OrderCommandAnswer } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { OrderDetailDialog } from "../../openers.ts";
import { cab } from "../testing/cab.ts";
import { CancelJobPopover } from "./cancel-order-popover.ts";

const cancelReasons = [
  { code: "BLOCKED", displayText: "Blocked", requiresRemark: false },
  { code: "OTHER", displayText: "Other", requiresRemark: true },
];

async function askWhy(reasons = cancelReasons, needsResource = true) {
  const { backend, app } = cab([{ cancelReasons: reasons }, {}]);
  await app.run(setLocalStorageValues({ needsResource }));
  await app.open(OrderDetailDialog, {});
  await app.tap("oderdetail-options");
  await app.tap("cancel");
  return { backend, app, mayCancel: () => app.control("cancel-order-button").isEnabled };
}

test("a reason may want to be explained", async () => {
  const { backend, app, mayCancel } = await askWhy();
  expect(mayCancel()).toBe(false);
  await app.choose("cancelreason", "Blocked");
  expect(mayCancel()).toBe(true);
  await app.choose("cancelreason", "Other");
  expect(mayCancel()).toBe(false);
  await app.type("cancelremark", "No key");
  await app.tap("cancel-order-button");
  expect(backend.sent(ResourceApi.cancelOrder)).toEqual([
    {
      key: "1",
      cancelOrderRequest: [{ key: "1", cancelReason: { code: "OTHER", remark: "No key" } }],
    },
  ]);
  expect([app.popover, app.toasts, app.title]).toEqual([
    undefined,
    ["zib.orderCancelSuccess|N1"],
    "N2",
  ]);
});

test.each([
  ["the options", false],
  ["the popover", true],
])("%s: the office takes the order away, and they close with a word", async (_, isOpen) => {
  const { backend, app, mayCancel } = await askWhy(cancelReasons.slice(0, 1));
  expect(mayCancel()).toBe(true); // the only reason is chosen
  if (!isOpen) {
    await app.goBack();
    await app.tap("oderdetail-options");
  }
  backend.change(({ orders }) => {
    orders[0]!.resource = "TRK-2";
  });
  await app.settle();
  expect([app.popover, app.toasts, app.title]).toEqual([
    undefined,
    ["zib.noLongerAvailable|N1"],
    "N2",
  ]);
  expect(backend.sent(ResourceApi.cancelOrder)).toEqual([]);
});

const busy = { resourceStatus: "BUSY" } as const;
test.each<[answer: OrderCommandAnswer | null, needed: boolean, toasts: string[], front: string]>([
  [null, true, ["zib.orderCancelSuccess|N1"], "detailorderdialog"],
  [{ resourceInformation: busy }, true, ["zib.orderCancelSuccess|N1"], "detailorderdialog"],
  [{ result: [{ code: 0 }] }, false, ["zib.orderCancelSuccess|N1"], "detailorderdialog"],
  [{ result: [{ code: 0 }] }, true, ["zib.resourceWithdrawn"], "logindialog"],
  [
    { result: [{ code: 1, message: "Late" }] },
    true,
    ["zib.cancelNotPossible|Late"],
    "detailorderdialog",
  ],
  [{ message: "Ask the office" }, true, ["Ask the office"], "detailorderdialog"],
  [{ resourceInformation: { resourceStatus: "PAUSED" } }, true, [], "end-break-dialog"],
])("answered with %j, a resource needed: %s", async (answer, needed, toasts, front) => {
  const { backend, app } = await askWhy(cancelReasons.slice(0, 1), needed);
  backend.next(ResourceApi.cancelOrder).answers(answer);
  await app.tap("cancel-order-button");
  expect([app.toasts, app.front]).toEqual([toasts, front]);
});

test("a job is cancelled by its own command, and its dialog decides what follows", async () => {
  const { backend, app } = await askWhy();
  await app.goBack();
  const job: Job = { key: "J", jobClassification: "ORDER", jobStatus: "NEW", cancelReasons };
  const popover = CancelJobPopover(job, () => showToast({ message: "done" }));
  backend.next(JobApi.cancelJob).answers({});
  await app.run(openPopover({ popover }));
  await app.choose("cancelreason", "Blocked");
  await app.tap("cancel-order-button");
  expect(backend.sent(JobApi.cancelJob)).toEqual([
    { jobKey: "J", request: { jobClassification: "ORDER", cancelReason: { code: "BLOCKED" } } },
  ]);
  expect(app.toasts).toEqual(["done"]);
});
