import { expect, test } from "vitest";
import {
  button,
  closeDialog,
  type DialogValues,
  observe,
  openDialog,
  popoverView,
  requestModel,
  showToast,
} from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { page } from "#platform/testing/samples.ts";
import { Refusal, ScriptedBackend } from "#platform/testing/script.ts";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import {
  type RefusalRule,
  refusalOf,
  refusalText,
  repeatWithForce,
  runCommand,
  type WarningParameters,
} from "./commands.ts";

test.each<[answer: Parameters<typeof refusalOf>[0], rule: RefusalRule, refusal?: string]>([
  [{ result: [{ code: 0 }, { code: 1, message: "Lane closed" }] }, "results", "Lane closed"],
  [
    {
      result: [
        { code: 1, message: "a" },
        { code: 2, message: "b" },
      ],
    },
    "results",
    "a\nb",
  ],
  [{ result: [{ code: 3 }] }, "results", "zib.serverError"],
  [{ result: { orderkey: "5" } }, "results", undefined],
  [{ responsetype: "WARNING", message: "Full" }, "notSuccess", "Full"],
  [{ responsetype: "SUCCESS", message: "Done" }, "notSuccess", undefined],
  [{ code: 299, message: "Found" }, { codeAbove: 299 }, undefined],
  [{ code: 300, message: "Unknown" }, { codeAbove: 299 }, "Unknown"],
  [{ code: 501, message: "Odd" }, { code: 500 }, undefined],
  [{ code: 500, message: "Down" }, { code: 500 }, "Down"],
  [null, "notSuccess", undefined],
])("%j by %j is refused: %s", (answer, rule, refusal) => {
  expect(refusalOf(answer, rule)).toBe(refusal);
});

test.each([
  ["Finish not possible: #0", "Finish not possible: Lane closed"],
  ["#0 !", "Lane closed\u00a0!"],
  ["Afwerken niet mogelijk", "Afwerken niet mogelijk\nLane closed"],
])("%j also names the reason of the refusal", (sentence, shown) => {
  const send = new ScriptedBackend().send;
  drive({ send, catalogues: [{ "zib.finishNotPossible": sentence }] });
  expect(refusalText("zib.finishNotPossible", "Lane closed")).toBe(shown);
});

test("only an accepted command is followed by its steps, in their order", async () => {
  const backend = new ScriptedBackend({
    cancelOrder: { result: [{ code: 7, message: "Driving" }] },
  });
  const app = drive({ send: backend.send });
  await app.open(page("list"));
  const cancel = runCommand({
    request: ResourceApi.cancelOrder({ key: "1", cancelOrderRequest: [] }),
    refused: "results",
    steps: [closeDialog(), showToast({ message: "done" })],
  });
  await app.run(openDialog({ dialog: page("detail", { cancel }) }));
  await app.tap("cancel");
  expect([app.front, app.toasts]).toEqual(["detail", ["Driving"]]);
  backend.answers["cancelOrder"] = { result: [{ code: 0 }] };
  await app.tap("cancel");
  expect([app.front, app.toasts]).toEqual(["list", ["done"]]);
});

test.each([
  ["a command", ResourceApi.cancelOrder({ key: "1", cancelOrderRequest: [] }), "NEW, BUSY"],
  ["a search", HandlingUnitApi.searchHandlingUnits({ search: "1" }), "NEW"],
])("after %s that is refused in words, the page shows %s", async (_, request, shown) => {
  const states = ["NEW", "BUSY"];
  const backend = new ScriptedBackend({
    [request.operation]: { code: 300, message: "No" },
    getOrder: () => [{ status: states.shift() }],
  });
  const app = drive({ send: backend.send });
  const seen: unknown[] = [];
  await app.open((values: DialogValues<{ order?: Order[] | null }>) => {
    values.order = requestModel(ResourceApi.getOrder({ key: "1" }));
    observe([values.order], (order) => void seen.push(order?.[0]?.status));
    const send = runCommand<unknown>({ request, refused: { codeAbove: 299 } });
    return page("order", { send }, { reads: [values.order] })();
  });
  await app.tap("send");
  expect([seen.join(", "), app.toasts]).toEqual([shown, ["No"]]);
});

test("a warning is asked about, and only a yes sends the same request by force", async () => {
  const backend = new ScriptedBackend({
    receiveTrailer: { responsetype: "WARNING", message: "?" },
  });
  const app = drive({ send: backend.send });
  const request = { position: "Y1", trailerType: "BOX", forceSetOnTerminal: false };
  const receive = repeatWithForce({
    request: HandlingUnitApi.receiveTrailer({ key: "TRL-1", request }),
    force: "forceSetOnTerminal",
    steps: showToast({ message: "received" }),
  });
  await app.open(page("receive", { receive }));
  const sent = () => backend.sent("receiveTrailer");
  await app.tap("receive");
  await app.answer(false);
  expect([sent(), app.toasts]).toEqual([[{ key: "TRL-1", request }], []]);
  await app.tap("receive");
  await app.answer(true);
  expect(sent().at(-1)).toEqual({
    key: "TRL-1",
    request: { ...request, forceSetOnTerminal: true },
  });
  expect(app.toasts).toEqual(["received"]);
});

test("a warning can be asked about in a popover of its own, which stays until the repeat is accepted", async () => {
  const warning = { responsetype: "WARNING", message: "Blocked" };
  const backend = new ScriptedBackend({ receiveTrailer: warning });
  const app = drive({ send: backend.send });
  const request = { position: "Y1", trailerType: "BOX", forceSetOnTerminal: false };
  const ask = (_: object, { message, repeat }: WarningParameters) =>
    popoverView({
      id: "ask",
      header: { title: "", description: message },
      footer: button({ id: "repeat", action: repeat }),
    });
  const receive = repeatWithForce({
    request: HandlingUnitApi.receiveTrailer({ key: "TRL-1", request }),
    force: "forceSetOnTerminal",
    popover: ask,
    steps: ({ message }) => showToast({ message }),
  });
  await app.open(page("receive", { receive }));
  await app.tap("receive");
  backend.answers["receiveTrailer"] = new Refusal("No");
  await app.tap("repeat");
  expect([app.popover, app.toasts]).toEqual(["ask", ["No"]]);
  backend.answers["receiveTrailer"] = { responsetype: "SUCCESS", message: "Received" };
  await app.tap("repeat");
  expect([app.popover, app.toasts]).toEqual([undefined, ["Received"]]);
  expect(backend.sent("receiveTrailer").at(-1)).toMatchObject({
    request: { forceSetOnTerminal: true },
  });
});
