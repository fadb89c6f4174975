// Trucks, forklifts and people at work: what they do, and their breaks and waits.
import type { DateTime, LabelAndValue } from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";
import type { Order } from "../orders/orders.ts";

export interface ResourceInformation {
  resourceStatus?: ResourceStatus;
  assignedOrders?: Order[];
  selectionInformation?: { type?: SelectionType };
  lastPosition?: Position;
  lastHandlingUnitKey?: string;
}

export const ResourceStatus = members("BUSY", "FREE", "PAUSED", "SELECTION", "UNKNOWN", "WAITING");
export type ResourceStatus = Value<typeof ResourceStatus>;

export const SelectionType = members("MOVE", "SCANHU", "STORAGE");
export type SelectionType = Value<typeof SelectionType>;

export interface Resource {
  resourceCode: string;
  defaultProfile?: Profile;
  hideProfileSelection?: boolean;
  forceProfileSelection?: boolean;
  driver?: { show: boolean };
  currentEngineHours?: number;
  deviationEngineHours?: number;
}

export interface Profile {
  resourceCode: string;
}

export interface BreakReason {
  code: string;
  name?: string;
  /** Planned minutes. */
  duration?: number;
  /** Only of the running break, as its remark. */
  started?: DateTime;
  remark?: string;
}

export interface WaitingReason {
  code: string;
  name: string;
  /** A text key. */
  alternativeTitle?: string;
  /** False: the wait ends in the office, not by the user. */
  allowEnding: boolean;
}

export interface UserInformation {
  kpis: (LabelAndValue | null)[];
}

export interface Contact {
  contactName: string;
  contactDescription?: string;
  /** Among others `ContactType`. */
  contactType: string;
  contactPhone: string;
}

export const ContactType = members("BASEDATA", "RESOURCE");

export interface LogoutAnswer {
  logoutResult?: LogoutResult;
  message?: string;
}

export const LogoutResult = members("NOW", "LATER", "DENIED");
export type LogoutResult = Value<typeof LogoutResult>;

export const EntityUpdate = members("RESOURCEINFORMATION", "CALLORDER", "NEWORDERSAVAILABLE");
export type EntityUpdate = Value<typeof EntityUpdate>;
