import {
  type Action,
  bound,
  type Dialog,
  type DialogView,
  dialogView,
  iconButton,
  menuEntries,
} from "#platform";

/** What the role can begin, as tiles: the entries of the menu. */
export const startDialog =
  (onResourceChange: Action): Dialog<object> =>
  (): DialogView => {
    const entries = menuEntries();
    return dialogView({
      id: "start-dialog",
      header: { title: "zib.start" },
      content: bound([entries], (shown) => shown.map(iconButton)),
      onEntityUpdate: (entity) => entity === "RESOURCEINFORMATION" && onResourceChange,
    });
  };
