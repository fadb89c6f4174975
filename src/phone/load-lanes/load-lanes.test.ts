import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { LoadPreparationApi } from "#services/visits/load-preparation-api.ts";
import { LoadVerificationApi } from "#services/visits/load-verification-api.ts";
import { yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import type { Terminal, YardTrip } from "../../../yard/terminal.ts";
import { LoadVerificationTripOverviewDialog, SelectTripDialog } from "../openers.ts";

const tripT9 = ({ visits }: Terminal): YardTrip =>
  visits.flatMap(({ trips = [] }) => trips).find(({ key }) => key === "T9")!;

function laneMan({
  flags = [],
  more = [],
  change,
}: {
  flags?: FeatureFlag[];
  more?: AccessRight[];
  change?: (terminal: Terminal) => void;
} = {}) {
  const rights: AccessRight[] = ["ZIB.YMT.LOAD_PREPARATION", "ZIB.YMT.LOAD_VERIFICATION", ...more];
  const backend = yard({ rights, flags, change });
  const app = drive({ send: backend.send, rights, flags });
  const titles = (list: string) => app.rows(list).map((row) => row.text("title" as never));
  const counts = () => [
    app.control("planned-handling-units-progress").get("value" as never),
    app.control("planned-handling-units-progress").get("maximum" as never),
    app.show("unexpected_vins", "quantity"),
  ];
  const badge = () => app.controls("info-badge")[0]?.get("color" as never);
  return { backend, app, titles, counts, badge };
}

test("a driver brings a vehicle to the lane; there it is found, another one is not planned, and missing ones are asked about", async () => {
  const { backend, app, titles, counts, badge } = laneMan({ flags: ["LOADPREPARATIONPRINTING"] });
  await app.open(SelectTripDialog);
  await app.tap("trip");
  expect(titles("vehicles-to-prepare")).toEqual([1, 2, 4].map(vin));
  await app.tap("vehicle");
  await app.scan("D77");
  await app.tap("link-driver-action-button");
  expect(backend.sent(LoadPreparationApi.pullHandlingUnitToLoadLane)).toEqual([
    { request: { driver: "D77", handlingUnitKey: vin(1) } },
  ]);
  expect(app.printed[0]).toContain("^FD0000001 black Lane A1-1 Lane B2-1 D77 ");
  await app.tap("continue-button");
  expect([app.front, titles("vehicles-to-prepare")]).toEqual([
    "vehicles-for-trip",
    [2, 4].map(vin),
  ]);

  await app.open(LoadVerificationTripOverviewDialog);
  await app.tap("trip", 1);
  await app.scan(vin(1));
  const [sent] = backend.sent(LoadVerificationApi.loadVerification);
  expect(sent).toMatchObject({
    tripkey: "T9",
    request: { handlingUnit: { key: vin(1) }, loadLane: { code: "B2" } },
  });
  expect([counts(), badge()]).toEqual([[1, 3, "0"], "success"]);
  await app.scan(vin(5));
  expect([counts(), badge()]).toEqual([[1, 3, "1"], "error"]);

  const completed = () => backend.sent(LoadVerificationApi.completeLoadVerification).length;
  await app.tap("complete-load-lane");
  expect(app.title).toBe("zib.load-verification-dialog.confirm-complete-load-lane.title");
  await app.answer(false);
  expect([completed(), app.front]).toEqual([0, "load-verification-dialog"]);
  await app.tap("complete-load-lane");
  await app.answer(true);
  expect([completed(), app.front]).toEqual([1, "load-verification-trip-overview-dialog"]);
  expect(app.control("trip", 1).get("tags" as never)).toMatchObject([
    { id: "badge-missing_vin", color: "dark-red" },
    { id: "badge-unexpected_vin", color: "dark-orange" },
  ]);
});

test("whoever leaves the lane before his last vehicles are found is told which they were", async () => {
  const { backend, app } = laneMan();
  await app.open(LoadVerificationTripOverviewDialog);
  await app.tap("trip", 1);
  const answer = backend.next(HandlingUnitApi.searchHandlingUnitsLoadVerification).holds();
  for (const number of [1, 2]) await app.scan(vin(number));
  await app.goBack();
  answer();
  await app.settle();
  expect([backend.sent(LoadVerificationApi.loadVerification), app.toasts]).toEqual([
    [],
    [`scan.leftOut|${[1, 2].map(vin).join(", ")}`],
  ]);
});

test("each scan speaks for its own vehicle: known, unexpected once more, refused, or its answer lost", async () => {
  const { backend, app, counts, badge } = laneMan({
    change: (terminal) => {
      Object.assign(tripT9(terminal), { isVerified: true, found: [vin(1)] });
    },
  });
  await app.open(LoadVerificationTripOverviewDialog);
  await app.tap("trip", 1);
  const isTicked = (number: number) =>
    !!app.control(`missing-vin-${vin(number)}`).get("icon" as never);
  expect([isTicked(2), isTicked(4), app.controls(`missing-vin-${vin(1)}`)]).toEqual([
    false,
    false,
    [],
  ]);
  await app.scan(vin(5));
  await app.scan(vin(2));
  expect([isTicked(2), counts(), badge()]).toEqual([true, [2, 3, "1"], "success"]);
  await app.scan(vin(5));
  expect([counts(), badge()]).toEqual([[2, 3, "1"], "error"]);

  await app.scan(vin(1));
  backend.next(LoadVerificationApi.loadVerification).fails({ message: "Lane closed" });
  await app.scan(vin(4));
  expect([badge(), counts()[0], app.toasts]).toEqual([undefined, 2, ["Lane closed"]]);
  backend.next(LoadVerificationApi.loadVerification).losesAnswer();
  await app.scan(vin(4));
  await app.scan(vin(4));
  expect([counts(), badge()]).toEqual([[3, 3, "1"], "success"]);

  await app.tap("complete-load-lane");
  expect(app.front).toBe("load-verification-trip-overview-dialog");
});

test("what the office plans meanwhile is counted after a refusal, and what was found since stays found", async () => {
  const { backend, app, counts } = laneMan();
  await app.open(LoadVerificationTripOverviewDialog);
  await app.tap("trip", 1);
  backend.change((terminal) => tripT9(terminal).units.push(vin(5)));
  backend.next(LoadVerificationApi.loadVerification).fails({ message: "Lane closed" });
  const lateAnswer = backend.next(LoadVerificationApi.getTripsForLoadVerification).holds();
  await app.scan(vin(2));
  await app.scan(vin(1));
  expect(counts()).toEqual([1, 3, "0"]);
  lateAnswer();
  await app.settle();
  expect(counts()).toEqual([1, 4, "0"]);

  backend.change((terminal) => {
    tripT9(terminal).key = "T9b";
  });
  await app.refresh();
  expect([app.front, app.toasts.at(-1)]).toEqual([
    "load-verification-trip-overview-dialog",
    "zib.noLongerAvailable|T9",
  ]);
});

test("vehicles that are scanned faster than the backend answers all count, a double read once", async () => {
  const { backend, app, counts } = laneMan();
  await app.open(LoadVerificationTripOverviewDialog);
  await app.tap("trip", 1);
  for (const number of [1, 1, 2, 5]) app.scanNow(vin(number));
  // The lane is finished only after all of them.
  await app.tap("complete-load-lane");
  await app.answer(false);
  expect(counts()).toEqual([2, 3, "1"]);
  expect(
    backend
      .sent(LoadVerificationApi.loadVerification)
      .map(({ request }) => request.handlingUnit.key),
  ).toEqual([1, 2, 5].map(vin));
});

test("with the flag a vehicle counts once its data are told; a second try does not store them again", async () => {
  const { backend, app, counts } = laneMan({
    flags: ["LOADVERIFICATIONADDITIONALDATA"],
    change: ({ units }) => {
      units.find(({ key }) => key === vin(1))!.additionalData = [{ key: "seat", value: "red" }];
    },
  });
  await app.open(LoadVerificationTripOverviewDialog);
  await app.tap("trip", 1);
  await app.scan(vin(1));
  expect([app.front, app.control("update-handling-unit").isEnabled]).toEqual([
    "load-verification-additional-data-dialog",
    false,
  ]);
  await app.type("keys", 2);
  backend.next(LoadVerificationApi.loadVerification).fails({ message: "Lane closed" });
  await app.tap("update-handling-unit");
  expect(app.front).toBe("load-verification-additional-data-dialog");
  await app.tap("update-handling-unit");
  expect([app.front, counts()]).toEqual(["load-verification-dialog", [1, 3, "0"]]);
  const updates = backend.sent(HandlingUnitApi.updateHandlingUnit);
  expect(updates.map(({ request }) => request.handlingUnit.additionalData)).toEqual([
    [
      { key: "seat", value: "red" },
      { key: "keys", value: "2" },
    ],
  ]);

  await app.scan(vin(2));
  await app.goBack();
  expect([app.front, backend.sent(LoadVerificationApi.loadVerification).length]).toEqual([
    "load-verification-dialog",
    2,
  ]);
});

test("a trip without a lane gets one from whoever may give it", async () => {
  const { backend, app, titles } = laneMan({ more: ["ZIB.ASSIGN_TRIP_TO_LOADLANE"] });
  await app.open(LoadVerificationTripOverviewDialog);
  expect(titles("trips")).toEqual(["Lane B2"]);
  await app.openTab("unassigned-trips");
  await app.tap("trip");
  expect([app.title, app.control("assign-trip-to-loadlane").isEnabled]).toEqual(["T10", false]);
  await app.choose("load-lane-select", "Lane B1");
  backend.next(LoadVerificationApi.completeLoadVerification).losesAnswer();
  await app.tap("assign-trip-to-loadlane");
  await app.tap("assign-trip-to-loadlane");
  expect(titles("unassigned-trips-list")).toEqual([]);
  await app.openTab("load-lanes");
  expect(titles("trips")).toEqual(["Lane B1", "Lane B2"]);
});
