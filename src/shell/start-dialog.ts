import { type DialogValues, type DialogView, dialogView } from "#platform";

export function StartDialog(_: DialogValues<object>): DialogView {
  return dialogView({ id: "start-dialog", header: { title: "zib.mainMenuTitle" } });
}
