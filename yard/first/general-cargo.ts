import type { YardBooking } from "../terminal.ts";

/** What is asked about cargo, whether it comes or is divided. */
export const cargoFields = [
  { key: "weight", name: "Weight (kg)", type: "NUMBER", mandatory: true },
  { key: "pieces", name: "Pieces", type: "NUMBER" },
  { key: "remark", name: "Remark", type: "TEXT" },
] as const;

export const bookings = (): YardBooking[] => [
  {
    key: "BK-100",
    additionalData: [{ key: "weight", value: "120" }],
    deliverersEmailAddress: "ramp@carrier.example",
    serialNumbers: [],
  },
  {
    key: "BK-101",
    additionalData: [
      { key: "weight", value: "800" },
      { key: "pieces", value: "4" },
    ],
    serialNumbers: [
      { code: "P-7001", description: "Pump", lead: true },
      { code: "P-7002", description: "Motor" },
    ],
    hasNoLabel: true,
  },
];
