import { listItem } from "#platform";
import { numberOfResourcesPerLocationDialog } from "../library/session/resource-count.ts";

export const NumberOfResourcesPerLocationDialog = numberOfResourcesPerLocationDialog(
  ({ code, resourceType, count }) =>
    listItem({ identifier: resourceType, title: count, subTitle: code }),
);
