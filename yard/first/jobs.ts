import type { DialogConfiguration } from "#services/basics.ts";
import type { JobType } from "#services/jobs/jobs.ts";
import type { Timetable, YardJob } from "../terminal.ts";
import { vin } from "./units.ts";

/** Open work on a vehicle, with the fields that matter, and the rest as most have it. */
export const job = ({
  unit = vin(10),
  activities,
  ...fields
}: Partial<YardJob> & { key: string }): YardJob => ({
  jobClassification: "ORDER",
  jobStatus: "NEW",
  jobType: { code: "SERVICE", name: "Service" },
  position: "V1",
  workers: [],
  canJoin: true,
  duration: 30,
  ...fields,
  unit,
  // They are done on the same vehicle.
  activities: activities?.map((one) => ({ ...one, unit })),
});
export const activity = (key: string, name: string, more: Partial<YardJob> = {}) =>
  job({
    key,
    jobClassification: "ACTIVITY",
    jobType: { code: name.toUpperCase().replaceAll(" ", "_"), name },
    duration: 10,
    ...more,
  });

export const vehicleDetail = (): DialogConfiguration => ({
  tabs: ["JobsAtPosition", "OtherJobs", "PartsAtPosition", "Details", "Damages", "Documentation"],
  actions: [
    "AdHocJob",
    "MoveOutVehicle",
    "MoveOutAndNextVehicle",
    "StartStopJob",
    "CompleteJob",
    "ShowJobDetail",
    "ChangePosition",
    "AddDamage",
    "EditVehicleRemark",
  ],
  dynamicControls: ["VehicleRemark"],
});

const wheelChange: JobType = {
  code: "WHEELS",
  name: "Wheel change",
  jobTabs: [
    "ACTIVITIES",
    "CHECKLISTS",
    "PARTS",
    "DAMAGES",
    "ATTACHMENTS",
    "OPTIONCODES",
    "BARCODES",
  ],
};

const forThisCar = {
  make: { key: "M1", code: "TAR", name: "Taro" },
  model: { key: "MO1", code: "T1", name: "Mira" },
};

export const jobs = (at: Timetable): YardJob[] => [
  job({
    key: "2001",
    jobType: wheelChange,
    service: "Wheels",
    technicalDescription: "Change to winter wheels",
    plannedFor: "TEC-1",
    plannedStart: at(60),
    confirmationCodes: { codes: [{ code: vin(10) }] },
    warnings: ["SPECIAL_INSTRUCTIONS"],
    jobDetails: { remark: "Winter wheels are in the boot" },
    cancelReasons: [
      { code: "NOPARTS", displayText: "Parts are missing", requiresRemark: false },
      { code: "OTHER", displayText: "Other", requiresRemark: true },
    ],
    activities: [activity("2001-1", "Take off wheels"), activity("2001-2", "Put on wheels")],
    checkLists: [
      {
        nr: 2001,
        code: "WHEELS",
        checkListState: "OPEN",
        checkListItems: [
          { nr: 1, name: "Torque", description: "All bolts at 120 Nm" },
          { nr: 2, name: "Tyre pressure", description: "As on the door pillar" },
        ],
      },
    ],
    parts: [
      {
        key: "P1",
        partNumber: "WB-17",
        displayCode: "Wheel bolt",
        partDescription: "M14 x 1.5",
        ...forThisCar,
        quantity: 20,
        status: "TO_CONFIRM",
      },
      {
        key: "P2",
        partNumber: "TPS-4",
        displayCode: "Pressure sensor",
        partDescription: "433 MHz",
        ...forThisCar,
        quantity: 1,
        status: "TO_CONFIRM",
        scanRequired: true,
        serialNumberRequired: true,
        scanProcess: "PARTNUMBERANDSERIALNUMBER",
      },
    ],
    optionCodes: [{ code: "W17", name: "17 inch", description: "Light alloy wheels" }],
  }),
  job({
    key: "2002",
    jobType: { code: "WASH", name: "Wash" },
    service: "Washing",
    technicalDescription: "Wash by hand",
    jobStatus: "STARTED",
    workers: ["TEC-2"],
    workedTime: 12,
  }),
  job({
    key: "2003",
    jobType: { code: "POLISH", name: "Polish", jobTabs: ["DAMAGES"] },
    service: "Paint",
    technicalDescription: "Polish the left door",
    unit: vin(11),
    position: "V0",
    completeWithoutStart: true,
  }),
];
