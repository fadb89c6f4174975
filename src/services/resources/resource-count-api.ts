/*
 * Declares one call without input; its answer pairs each count with a location's code and a
 * resource type, under `locations`.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";

export interface ResourceCount {
  /** Of the location. */
  code: string;
  resourceType: string;
  count: number;
}

export const ResourceCountApi = service("ResourceCountApi", {
  getNumberOfResourcesPerLocation: operation<NoInput, { locations: ResourceCount[] }>(),
});
