import { expect, test } from "vitest";
import { type DialogValues, dialogView, noAction, setGlobalValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import type { FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import {
  initReceiveDataModels,
  initReceiveObserves,
  type ReceiveForm,
  receiveVehicleDataContent,
  startReceiveGpsTracking,
} from "./receive-form.ts";
import { type ReceiveBarPages, receiveActionBar } from "./receive-vehicle.ts";

const nowhere = (_: DialogValues<object>) => dialogView({ id: "nowhere", header: {} });
const pages: ReceiveBarPages = {
  addDamage: nowhere,
  damageDetail: nowhere,
  damageList: nowhere,
  furtherData: nowhere,
};

test("a dialog that knows its vehicle already fills the form with it, and says on which wagon it came", async () => {
  const rights = ["ZIB.YMT.RECEIVE_TRAIN"] as const;
  const flags: FeatureFlag[] = ["ADVANCEDRECEIVEUSEVEHICLESTATES", "GPSTRACKINGFORVIN"];
  const backend = yard({ rights: [...rights], flags });
  const app = drive({ send: backend.send, rights, flags });
  const [clean, dirty] = backend.terminal.catalogues.vehicleStates;
  const unit = backend.terminal.units.find(({ key }) => key === vin(9))!;
  await app.run(setGlobalValues({ globalReceivingVehicleStates: [dirty!] }));
  const trainInfo = { visitKey: "VS1", wagonKey: "W1", level: 1 };
  await app.open((values: ReceiveForm) => {
    values.trainInfo.value = trainInfo;
    values.selectedHandlingUnit.value = {
      key: unit.key,
      makeData: unit.makeData,
      modelData: unit.modelData,
      vehicleStates: [clean!, dirty!],
    };
    initReceiveDataModels(values);
    initReceiveObserves(values);
    startReceiveGpsTracking(values);
    return dialogView({
      id: "from-train",
      header: {},
      content: receiveVehicleDataContent(values, pages),
      footer: receiveActionBar(values, pages, noAction),
    });
  });
  await app.moveTo(54.1, 7.95);
  await app.choose("position", "Lane B1");
  await app.tap("receive-handling-unit");
  expect(backend.sent(HandlingUnitApi.receiveHandlingUnit)).toEqual([
    {
      key: vin(9),
      request: {
        make: "M2",
        model: "MO3",
        position: "B1",
        vehicleStates: [dirty, clean],
        trainInfo,
        gpsCoordinates: { latitude: 54.1, longitude: 7.95 },
      },
    },
  ]);
});
