import {
  type Control,
  type Dialog,
  type DialogValues,
  dialogView,
  list,
  requestModel,
} from "#platform";
import { type ResourceCount, ResourceCountApi } from "#services/resources/resource-count-api.ts";

/** How many trucks, forklifts and the like are at work in each location. */
export const numberOfResourcesPerLocationDialog =
  (row: (count: ResourceCount) => Control): Dialog<object> =>
  (values: DialogValues<{ locations?: { locations: ResourceCount[] } }>) => {
    values.locations = requestModel(ResourceCountApi.getNumberOfResourcesPerLocation({}));
    return dialogView({
      id: "number-of-resources-per-location-dialog",
      header: { title: "zib.number-of-resources-per-location.dialog.title" },
      reads: [values.locations],
      content: list<ResourceCount>({
        id: "number-of-resources-per-location-list",
        data: values.locations.member("locations"),
        listItem: row,
      }),
    });
  };
