import type { CodeAndName } from "#services/basics.ts";
import type { BreakReason, Contact, WaitingReason } from "#services/resources/resources.ts";

export const breakReasons = (): BreakReason[] => [
  { code: "LUNCH", name: "Lunch", duration: 30 },
  { code: "COFFEE", name: "Coffee", duration: 15 },
  { code: "REFUEL" },
];

export const waitingReasons = (): WaitingReason[] => [
  { code: "GATE", name: "Gate is closed", allowEnding: true },
  { code: "RELEASE", name: "Vehicle not released", allowEnding: false },
];

export const contacts = (): Contact[] => [
  {
    contactName: "Dispatch",
    contactDescription: "Orders and breaks",
    contactType: "BASEDATA",
    contactPhone: "+49 555 0100",
  },
  { contactName: "Workshop", contactType: "BASEDATA", contactPhone: "+49 555 0110" },
  {
    contactName: "Safety",
    contactDescription: "Accidents and fire",
    contactType: "BASEDATA",
    contactPhone: "+49 555 0112",
  },
];

export const messageReceivers = (): CodeAndName[] => [
  { code: "DISPATCH", name: "Dispatch" },
  { code: "GATE", name: "Gate" },
];
