import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { VpcVehicleEntry, VpcVehicleList } from "#services/units/unit-requests.ts";
import { type Desk, findByKey, type Handlers, workedResource } from "../desk.ts";
import { unitRecord, whereabouts } from "../records.ts";
import type { Terminal, Unit } from "../terminal.ts";
import { shownData } from "./units.ts";

const jobsFor = ({ jobs }: Terminal, { key }: Unit) => jobs.filter(({ unit }) => unit === key);

function entryOf(terminal: Terminal, unit: Unit): VpcVehicleEntry {
  const jobs = jobsFor(terminal, unit);
  const names = jobs.map(({ jobType }) => jobType.name).join(", ");
  return {
    handlingUnit: unitRecord(terminal, unit),
    groupingValue: unit.processing?.group,
    orderDescriptions: names,
    technicalOrderDescription: names,
    additionalDescription2: unit.processing?.remark,
    firstScheduledStart: jobs[0]?.plannedStart,
    lastedEnd: jobs[0]?.targetTime,
  };
}
function vehiclesAt(terminal: Terminal, position: string): VpcVehicleList {
  const there = terminal.units.filter((unit) => whereabouts(terminal, unit).position === position);
  return {
    groupingLabel: there.some(({ processing }) => processing?.group) ? "Programme" : undefined,
    handlingUnits: there.map((unit) => entryOf(terminal, unit)),
  };
}

const vehicle = ({ terminal }: Desk, key: string) => findByKey(terminal.units, key, "Vehicle");

/** A bay works one vehicle after the other. */
export const bays = {
  HandlingUnitApi: {
    findHandlingUnitsForVpcInBuffer: (_, { terminal }) => vehiclesAt(terminal, "V0"),
    findHandlingUnitsForVpcPosition: (_, desk) =>
      vehiclesAt(desk.terminal, workedResource(desk).position),
    vpcReservationCheckReservation({ vin }, desk) {
      const { vpcReservation } = vehicle(desk, vin);
      const { resourceCode } = workedResource(desk);
      return { isReserved: !!vpcReservation && vpcReservation.resource !== resourceCode };
    },

    getVehicleDetailDialogConfig: (_, { terminal }) => terminal.vehicleDetail,
    getHuDetails({ key }, desk) {
      const unit = vehicle(desk, key);
      return { vpcRemark: unit.processing?.remark, fields: shownData(unit) };
    },
    getParts: ({ hukey }, desk) => ({
      parts: jobsFor(desk.terminal, vehicle(desk, hukey)).flatMap(({ parts = [] }) => parts),
    }),
    getHandlingUnitDocumentationForVpc: ({ huKey }, desk) => ({
      attachments: vehicle(desk, huKey).processing?.documents,
    }),
    updateVpcRemark({ huKey, request: { vpcRemark } }, desk) {
      const unit = vehicle(desk, huKey);
      unit.processing = { ...unit.processing, remark: vpcRemark };
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
