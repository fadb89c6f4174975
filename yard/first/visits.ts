import type { YardVisit } from "../terminal.ts";
import { vin } from "./units.ts";

export const visits = (): YardVisit[] => [
  { key: "VS1", code: "VS1", name: "Aurora", visitType: "VESSEL", loads: [3, 5, 6].map(vin) },
];
