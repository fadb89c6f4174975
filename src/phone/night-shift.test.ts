// A shift goes over midnight, over the year's end, and over the nights on which clocks change.
import { afterEach, expect, test } from "vitest";
import { runRequest } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { yard } from "#yard";
import { delivery } from "../../yard/first/deliveries.ts";
import { CurrentDeliveriesDialog, EndBreakDialog } from "./openers.ts";

const zone = process.env["TZ"];
afterEach(() => {
  if (zone === undefined) delete process.env["TZ"];
  else process.env["TZ"] = zone;
});

test.each([
  ["midnight", "2027-05-04T21:30:00Z", ["23:40", "00:40"]],
  ["the year's end", "2027-12-31T22:30:00Z", ["23:40", "00:40"]],
  ["the change to summer", "2027-03-28T00:30:00Z", ["01:40", "03:40"]],
  ["the change to winter", "2027-10-31T00:30:00Z", ["02:40", "02:40"]],
])(
  "over %s, breaks are as long as they were, and trucks come in their order",
  async (_, begin, times) => {
    process.env["TZ"] = "Europe/Berlin";
    const start = Date.parse(begin);
    const at = (minutes: number) => new Date(start + minutes * 60_000).toISOString();
    const backend = yard({
      role: "DRIVER",
      change(terminal) {
        terminal.deliveries = [130, 10, 70].map((minutes) =>
          delivery({
            key: `DL-${minutes}`,
            plannedStart: at(minutes),
            plannedEnd: at(minutes + 60),
          }),
        );
      },
    });
    const app = drive({ send: backend.send, rights: ["ZIB.BREAK", "ZIB.LOADINGSITE"] });
    app.putClock((start - Date.parse("2027-01-01T08:00:00Z")) / 1000);

    const startBreakRequest = { breakReason: "LUNCH" } as never;
    await app.run(runRequest({ request: ResourceApi.startBreak({ startBreakRequest }) }));
    await app.open(EndBreakDialog, {});
    await app.pass(95 * 60);
    expect(app.ribbon?.description).toMatch(/\b95\b/);

    await app.open(CurrentDeliveriesDialog);
    const rows = app.rows("deliveries-overview");
    const shown = rows.map((row) => [
      row.text("identifier" as never),
      row.text("timeInfo" as never),
    ]);
    expect(shown).toEqual([
      ["DL-10", expect.stringContaining(times[0]!)],
      ["DL-70", expect.stringContaining(times[1]!)],
      ["DL-130", "in 35 Min"],
    ]);
  },
);
