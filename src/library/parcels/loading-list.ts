import { runRequest, showToast } from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";

/** Of all that is in the container. */
export const printLoadingList = (containerKey: string) =>
  runRequest({
    request: ResourceApi.printLoadingList({ request: { container: { key: containerKey } } }),
    onSuccess: showToast({
      message: "zib.receive-container-package-list.dialog.printlist.toast.success",
    }),
  });
