import {
  type Action,
  bound,
  type Dialog,
  type DialogView,
  dialogView,
  emptyState,
  iconButton,
  menuEntries,
} from "#platform";
import { ResourceStatus } from "#services/resources/resources.ts";

/** Neither on a break nor in a wait. */
export const atWork = Object.values(ResourceStatus).filter(
  (status) => status !== "PAUSED" && status !== "WAITING",
);

/** What the role can begin, as tiles: the entries of the menu. A break or a wait that begins meanwhile leads away. */
export const startDialog = (
  followResource: (kept: readonly ResourceStatus[]) => Action,
): Dialog<object> =>
  function StartDialog(): DialogView {
    const entries = menuEntries();
    return dialogView({
      id: "start-dialog",
      header: { title: "zib.start" },
      onEntityUpdate: (entity) => entity === "RESOURCEINFORMATION" && followResource(atWork),
      content: bound([entries], (shown) =>
        shown.length
          ? shown.map(iconButton)
          : emptyState({
              title: "zib.dialog.missing-rights-dialog.title",
              subTitle: "zib.dialog.missing-rights-dialog.error.subtitle",
            }),
      ),
    });
  };
