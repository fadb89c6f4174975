import type { YardBed } from "../terminal.ts";

export const beds = (): YardBed[] => [
  { bedId: "BED-1", type: "STANDARD", position: "S1", state: "IN_USE", defects: [] },
  {
    bedId: "BED-2",
    type: "CARE",
    position: "S2",
    state: "DIRTY",
    pollution: "STAINS",
    defects: [{ damageType: { key: "WHEEL", name: "Wheel" }, remark: "Front left is stuck" }],
  },
];
