import type { AdditionalDataDefinition, CodeAndName, Organization } from "#services/basics.ts";
import type { JobType } from "#services/jobs/jobs.ts";
import type {
  PhotoInstruction,
  ReasonType,
  UseCaseProperties,
} from "#services/master-data/master-data-api.ts";
import type { Location } from "#services/master-data/positions.ts";
import type { TransportType } from "#services/orders/orders.ts";
import type { DamageCatalogueEntry, DamageCodeMapping } from "#services/units/damages.ts";
import type {
  HoldType,
  VehicleMake,
  VehicleModel,
  VehicleState,
} from "#services/units/handling-units.ts";
import { eventTypes, handlingStates } from "./deliveries.ts";
import { deliveryFields, relations } from "./gate.ts";

/** With what has to be told about it. */
interface EventType extends CodeAndName {
  fields: AdditionalDataDefinition[];
}

const named = (names: Record<string, string>) =>
  Object.entries(names).map(([code, name]) => ({ code, name }));
const keyed = (names: Record<string, string>) =>
  Object.entries(names).map(([key, name]) => ({ key, name }));

export const catalogues = () => ({
  locations: keyed({ NORTH: "North terminal", SOUTH: "South terminal" }).map(
    ({ key, name }): Location => ({ key, code: key, name }),
  ),
  makes: [
    { key: "M1", code: "TAR", name: "Taro" },
    { key: "M2", code: "VEL", name: "Velin" },
  ] satisfies VehicleMake[],
  models: [
    { key: "MO1", code: "T1", name: "Mira", height: 1480 },
    { key: "MO2", code: "TV", name: "Cargo", height: 2150 },
    { key: "MO3", code: "V4", name: "Nova", height: 1620 },
  ] satisfies VehicleModel[],
  fuelTypes: named({ PETROL: "Petrol", DIESEL: "Diesel", ELECTRIC: "Electric" }),
  trailerTypes: named({ BOX: "Box", FLAT: "Flatbed" }),
  transportTypes: [
    { code: "MOVE", name: "Move", orderType: "MOVE" },
    { code: "INSPECT", name: "Inspection", orderType: "INSPECTION" },
  ] satisfies TransportType[],
  jobTypes: named({ WASH: "Wash", CHARGE: "Charge the battery" }) satisfies JobType[],
  vehicleStates: [
    { key: "CLEAN", displayCode: "CLEAN", name: "Clean" },
    { key: "DIRTY", displayCode: "DIRTY", name: "Dirty" },
    { key: "NOKEY", displayCode: "NOKEY", name: "No key" },
  ] satisfies VehicleState[],
  holdTypes: [
    { code: "QUALITY", name: "Quality", confirmationCodeRequired: true },
    { code: "CUSTOMS", name: "Customs" },
  ] satisfies HoldType[],
  eventTypes: [
    { code: "WASHED", name: "Washed", fields: [] },
    {
      code: "FUELLED",
      name: "Fuelled",
      fields: [
        { key: "litres", name: "Litres", type: "NUMBER", mandatory: true },
        { key: "remark", name: "Remark", type: "TEXT" },
      ],
    },
  ] satisfies EventType[],
  services: named({ WASH: "Wash", CHARGE: "Charge" }),
  refusalReasons: keyed({ DAMAGED: "Damaged", LATE: "Too late" }) satisfies ReasonType[],
  damageReasons: ["Torn", "Wet", "Crushed"],
  bedTypes: named({ STANDARD: "Standard bed", CARE: "Care bed" }),
  bedPollutions: named({ DUST: "Dust", STAINS: "Stains", WET: "Wet" }),
  bedDefectTypes: keyed({ WHEEL: "Wheel", RAIL: "Side rail", MOTOR: "Motor" }),
  carriers: [
    { key: "C1", code: "NORDLINE", name: "Nordline" },
    { key: "C2", code: "RAILCO", name: "Railco" },
  ] satisfies Organization[],
  railDestinations: named({ BRV: "Brevik", HLS: "Halmsted" }),
  containerBins: [
    { key: "BIN-1", displayCode: "BIN-1" },
    { key: "BIN-2", displayCode: "BIN-2" },
  ],
  photoInstructions: [
    { key: "CLOSE", name: "The damage from near", mandatory: true },
    { key: "WHOLE", name: "The whole vehicle" },
  ] satisfies PhotoInstruction[],
  useCaseProperties: [
    { useCase: "POSITIONSCAN", gpsEventLifeTime: 30 },
    { useCase: "POSITIONSCANWITHDAMAGE", gpsEventLifeTime: 30 },
  ] satisfies UseCaseProperties[],

  damageTypes: keyed({ "01": "Scratch", "02": "Dent", "03": "Crack" }) as DamageCatalogueEntry[],
  damageAreas: keyed({
    "10": "Front bumper",
    "11": "Bonnet",
    "12": "Windscreen",
    "20": "Left door",
    "21": "Left rear door",
    "22": "Left front wing",
    "23": "Left rear wing",
    "24": "Left front wheel",
    "25": "Left rear wheel",
    "30": "Roof",
    "40": "Right door",
    "41": "Right rear door",
    "42": "Right front wing",
    "43": "Right rear wing",
    "44": "Right front wheel",
    "45": "Right rear wheel",
    "50": "Boot lid",
    "51": "Rear bumper",
  }),
  damageSeverities: keyed({ "1": "Below 3 cm", "2": "3 to 10 cm", "3": "Above 10 cm" }),
  damageClassifications: keyed({ TRANSPORT: "Transport", FACTORY: "Factory" }),
  damageCauseTypes: keyed({ HANDLING: "Handling", WEATHER: "Weather" }),
  damageOrganizations: keyed({ YARD: "This yard", CARRIER: "The carrier" }),
  /** A typed code reads area, type, severity: "20013". */
  damageCodeMappings: [
    { length: 2, catalogue: "area" },
    { length: 2, catalogue: "type" },
    { length: 1, catalogue: "severity" },
  ] satisfies DamageCodeMapping[],
  deliveryEventTypes: eventTypes(),
  handlingStates: handlingStates(),
  relations: relations(),
  deliveryFields: deliveryFields(),
  messages: ["I am late", "The lane is blocked", "Please call me"],
});
export type Catalogues = ReturnType<typeof catalogues>;
