import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { AdditionalDataDefinition, AdditionalDataValue, GenericResult } from "../basics.ts";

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
  getGroupedActions: operation<NoInput, ActionGroup[]>(),

  // Named by this project; a backend that calls them otherwise is fitted here.
  performAction: operation<
    { key: string; request: { inputs: AdditionalDataValue[] } },
    GenericResult
  >(),
});
