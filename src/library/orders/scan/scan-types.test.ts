import { expect, test } from "vitest";
import { button, type DialogValues, dialogView, reloadDialogValue, requestModel } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import {
  delayButton,
  initReloadOrderTimerObserves,
  type OrderScanValues,
} from "../detail/timers.ts";
import { order } from "../testing/samples.ts";
import type { ConfirmationScanValues } from "./confirmation-scan.ts";
import { getScanTypes } from "./scan-types.ts";

async function openDetail() {
  const backend = new ScriptedBackend({
    getResourceInformation: {},
    getOrderCompleteButtonDelay: { duration: 5 },
  });
  const app = drive({ send: backend.send });
  let values!: DialogValues<OrderScanValues & ConfirmationScanValues>;
  await app.open((given: typeof values) => {
    values = given;
    values.typeScanned.value = [];
    const resource = requestModel(ResourceApi.getResourceInformation({}));
    initReloadOrderTimerObserves(values, reloadDialogValue(resource));
    const complete = {
      isEnabled: values.isCompleteButtonDelayActive,
      action: delayButton(values),
    };
    return dialogView({
      id: "detail",
      header: { title: "" },
      content: button({ id: "complete", ...complete }),
    });
  });
  return { app, values, reads: () => backend.operations.length };
}

test("the resource is read again once a minute, but not in the middle of a finish", async () => {
  const { app, values, reads } = await openDetail();
  reads();
  await app.pass(59);
  expect(reads()).toBe(0);
  await app.pass(62);
  expect(reads()).toBe(2);
  await app.set(values.confirmed, true);
  await app.pass(120);
  expect(reads()).toBe(0);
  await app.set(values.confirmed, undefined);
  await app.pass(1);
  expect(reads()).toBe(1);
});

test("the complete button is held back for the given time, each time anew", async () => {
  const { app } = await openDetail();
  for (const _ of [1, 2]) {
    await app.tap("complete");
    await app.pass(4);
    expect(app.control("complete").isEnabled).toBe(false);
    await app.pass(1);
    expect(app.control("complete").isEnabled).toBe(true);
  }
});

test("the scan asks for one code of each group", async () => {
  const { app, values } = await openDetail();
  const codes = [
    { code: "1" },
    { code: "2", group: "ORDERID" },
    { code: "3", group: "TRAILER" },
  ] as const;
  const types = () =>
    getScanTypes(order({ confirmationCodes: { codes: [...codes] } }), values) as readonly {
      id: string;
      valid: { value: unknown };
    }[];
  await app.set(values.typeScanned, ["TRAILER"]);
  expect(types().map(({ id, valid }) => [id, valid.value])).toEqual([
    ["ORDERID", false],
    ["TRAILER", true],
  ]);
});
