import { type NoInput, operation, service } from "../request.ts";
import { ownActionGroupOperations } from "./own-operations.ts";
import type { AdditionalDataDefinition } from "./records/basics.ts";

export interface ActionGroup {
  name: string;
  actions: ActionButton[];
}

export interface ActionButton {
  key: string;
  label: string;
  inputs?: AdditionalDataDefinition[];
}

export const ActionGroupApi = service("ActionGroupApi", {
  ...ownActionGroupOperations,
  getGroupedActions: operation<NoInput, ActionGroup[]>(),
});
