import { threeColumnListItem } from "#platform";
import { numberOfResourcesPerLocationDialog } from "../library/session/resource-count.ts";

export const NumberOfResourcesPerLocationDialog = numberOfResourcesPerLocationDialog(
  ({ code, resourceType, count }) =>
    threeColumnListItem({
      titleLeft: { text: code },
      titleCenter: { text: count },
      subtitleCenter: { text: resourceType },
    }),
);
