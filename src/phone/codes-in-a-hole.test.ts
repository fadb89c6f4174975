import { expect, test } from "vitest";
import type { Operation } from "#platform";
import { type Driver, drive } from "#platform/testing/drive.ts";
import { CrossCheckApi } from "#services/parts/cross-check-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { LoadVerificationApi } from "#services/visits/load-verification-api.ts";
import { yard } from "#yard";
import { vin } from "../../yard/first/units.ts";
import {
  ContentOrderSelectDialog,
  CrossCheckDialog,
  CurrentPickingTourDialog,
  LoadCargoScanMasterDialog,
  LoadVerificationTripOverviewDialog,
  SelectReceivingPositionDialog,
} from "./openers.ts";
import { SelectContainerDialog } from "./parcels/package-dialogs.ts";

type Backend = ReturnType<typeof yard>;
interface Work {
  rights: AccessRight[];
  begin(app: Driver): Promise<unknown>;
  codes: string[];
  /** What the first code asks or gives. */
  lost: Operation<never, unknown>;
  done(backend: Backend): unknown;
}
const linked = (backend: Backend) =>
  backend
    .sent(HandlingUnitApi.linkHandlingUnit)
    .flatMap(({ linkHandlingUnits }) => linkHandlingUnits.map(({ key }) => key));
const works: Record<string, Work> = {
  "cargo is received": {
    rights: ["ZIB.WKD.RECEIVE_CARGO"],
    async begin(app) {
      await app.open(SelectReceivingPositionDialog);
      await app.tap("position");
    },
    codes: [vin(7), vin(8)],
    lost: HandlingUnitApi.searchHandlingUnitsReceive,
    done: (backend) => backend.sent(HandlingUnitApi.receiveHandlingUnit).map(({ key }) => key),
  },
  "packages are checked": {
    rights: ["ZIB.CROSS_CHECK"],
    begin: (app) => app.open(CrossCheckDialog),
    codes: ["MOVRA-1", "VDA-4711", "MOVRA-2", "GTL-4712"],
    lost: CrossCheckApi.crossCheckScan,
    done: (backend) =>
      backend
        .sent(CrossCheckApi.crossCheckScan)
        .map(({ crossCheckRequest }) => crossCheckRequest.barcode),
  },
  "items join a tour": {
    rights: ["ZIB.PICKINGTOUR.ADDITEM"],
    begin: (app) => app.open(CurrentPickingTourDialog),
    codes: ["PI-3", "PI-1"],
    lost: ResourceApi.addPickingItemToTour,
    done: (backend) =>
      backend.sent(ResourceApi.addPickingItemToTour).map(({ request }) => request.pickingItemKey),
  },
  "parcels go into a container": {
    rights: ["ZIB.ADD_OR_REMOVE_PACKAGE"],
    async begin(app) {
      await app.open(SelectContainerDialog);
      await app.scan("CON-2");
    },
    codes: ["PKG-2", "PKG-4"],
    lost: HandlingUnitApi.linkHandlingUnit,
    done: linked,
  },
  "cargo is loaded": {
    rights: ["ZIB.LOADCARGO"],
    async begin(app) {
      await app.open(LoadCargoScanMasterDialog);
      await app.scan("TRL-1");
    },
    codes: ["PKG-1", "PKG-2"],
    lost: HandlingUnitApi.linkHandlingUnit,
    done: linked,
  },
  "an order gets its contents": {
    rights: ["ZIB.ORDER_CONTENT_MANAGEMENT"],
    async begin(app) {
      await app.open(ContentOrderSelectDialog);
      await app.scan("1002");
      await app.tap("content-orderdetail-item");
    },
    codes: ["C-1", "C-2"],
    lost: ResourceApi.addContentToOrder,
    done: (backend) =>
      backend.sent(ResourceApi.addContentToOrder).map(({ content }) => content.code),
  },
  "the vehicles of a lane are verified": {
    rights: ["ZIB.YMT.LOAD_VERIFICATION"],
    async begin(app) {
      await app.open(LoadVerificationTripOverviewDialog);
      await app.tap("trip", 1);
    },
    codes: [vin(1), vin(2)],
    lost: HandlingUnitApi.searchHandlingUnitsLoadVerification,
    done: (backend) =>
      backend
        .sent(LoadVerificationApi.loadVerification)
        .map(({ request }) => request.handlingUnit.key),
  },
};

test.each(Object.entries(works))(
  "%s, code after code, while the line is away for a moment",
  async (_, work) => {
    const { rights, begin, codes, lost, done } = work;
    const backend = yard({ rights });
    const app = drive({ send: backend.send, rights });
    await begin(app);
    backend.next(lost).neverArrives();
    for (const code of codes) await app.scan(code);
    await app.pass(5);
    expect(done(backend)).toEqual(codes);
  },
);

test("what waits for the line goes, though the page is pulled down and doesn't show it yet", async () => {
  const { rights, begin, codes, done } = works["the vehicles of a lane are verified"]!;
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await begin(app);
  backend.next(LoadVerificationApi.loadVerification).neverArrives();
  await app.scan(codes[0]!);
  await app.refresh();
  await app.pass(5);
  expect(done(backend)).toEqual([codes[0]]);
});

test("in a hole, too, a package that doesn't fit holds up those behind it, and they are named", async () => {
  const { rights, begin, lost } = works["packages are checked"]!;
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await begin(app);
  backend.next(lost).neverArrives();
  for (const code of ["MOVRA-1", "GTL-4712", "MOVRA-3", "VDA-4713"]) app.scanNow(code);
  await app.settle();
  await app.pass(5);
  expect([app.show("verdict", "title"), app.toasts]).toEqual([
    "zib.cross-check-error.card.title",
    ["scan.leftOut|MOVRA-3, VDA-4713"],
  ]);
});
