import { afterEach, expect, test, vi } from "vitest";
import { operation, service } from "./backend/request.ts";
import { systemClock } from "./clock.ts";
import { requestModel } from "./models/request-model.ts";
import type { DialogValues } from "./models/values.ts";
import { drive } from "./testing/drive.ts";
import { ScriptedBackend } from "./testing/script.ts";
import { dialogView } from "./views/view.ts";

const hour = 3_600_000;

afterEach(() => void vi.useRealTimers());

test.each([20, 24 * hour, 30 * 24 * hour, 100 * 24 * hour])(
  "what is to come after %d ms comes then, unless it is called off",
  (milliseconds) => {
    vi.useFakeTimers();
    const [work, other] = [vi.fn(), vi.fn()];
    systemClock.after(milliseconds, work);
    const callOff = systemClock.after(milliseconds, other);
    vi.advanceTimersByTime(milliseconds - 1);
    expect(work).not.toHaveBeenCalled();
    callOff();
    vi.advanceTimersByTime(1);
    expect([work.mock.calls.length, other.mock.calls.length]).toEqual([1, 0]);
  },
);

test.each([-1, Number.NaN, Number.POSITIVE_INFINITY])("after %d ms nothing comes", (time) => {
  vi.useFakeTimers();
  const work = vi.fn();
  systemClock.after(time, work);
  vi.advanceTimersByTime(100 * 24 * hour);
  expect(work).not.toHaveBeenCalled();
});

const Api = service("Api", { get: operation<object, number>() });

test.each([
  [20, 4],
  [-1, 1],
  [0.001, 1],
  [Number.NaN, 1],
  [30 * 24 * 3600, 1],
])(
  "what the office has read again after %d seconds is asked %d times in a minute",
  async (interval, times) => {
    const backend = new ScriptedBackend({ get: 1 });
    const app = drive({ send: backend.send });
    await app.open((values: DialogValues<{ count?: number }>) => {
      values.count = requestModel(Api.get({}, interval));
      return dialogView({ id: "one", header: {}, content: [] });
    });
    await app.pass(60);
    expect(backend.operations).toHaveLength(times);
  },
);
