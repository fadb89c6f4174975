import { expect, test } from "vitest";
import { runRequest, showToast } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { page } from "#platform/testing/samples.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { confirmationOf, confirmPositionPopOver } from "./confirm-position-popover.ts";

test("the backend asks until it is content, and only then the finish goes on", async () => {
  const asks = (confirmationKey: string) => ({
    result: [
      { code: 0, confirmation: { confirmationKey, message: `Is ${confirmationKey} free?` } },
    ],
  });
  const backend = new ScriptedBackend({
    getAllPositions: [{ code: "A1" }, { code: "B1" }],
    finishOrder: asks("B1"),
  });
  const app = drive({ send: backend.send });
  const ask = confirmPositionPopOver({
    confirmation: confirmationOf(asks("A1"))!,
    position: { code: "A1" },
    slot: 2,
    finish: (confirmed, onAnswer) =>
      runRequest({
        request: ResourceApi.finishOrder({
          key: "501",
          finishOrderRequest: [{ key: "501", ...confirmed }],
        }),
        onSuccess: onAnswer,
      }),
    onAnswer: () => showToast({ message: "finished" }),
    onDismissed: showToast({ message: "dismissed" }),
  });
  await app.open(page("detail", { ask }));
  await app.tap("ask");
  await app.choose("confirm-position-select", "B1");
  await app.tap("confirm-position-button");
  expect([app.popover, app.toasts]).toEqual(["confirm-position-popover", []]);

  backend.answers["finishOrder"] = { result: [{ code: 0 }] };
  await app.tap("confirm-position-button");
  expect([app.popover, app.toasts]).toEqual([undefined, ["finished"]]);
  // The planned slot was one of A1.
  const record = { key: "501", alternativeTarget: "B1" };
  expect(backend.sent("finishOrder")).toEqual(
    ["A1", "B1"].map((confirmationKey) => ({
      key: "501",
      finishOrderRequest: [{ ...record, confirmationKey }],
    })),
  );

  await app.tap("ask");
  await app.goBack();
  expect(app.toasts).toEqual(["dismissed"]);
});
