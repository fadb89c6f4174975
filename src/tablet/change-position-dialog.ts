import { openStartDialog, setGlobalValues } from "#platform";
import { changePositionDialog } from "../library/session/change-position.ts";

export const ChangePositionDialog = changePositionDialog((position) => [
  setGlobalValues({ loginPosition: position }),
  openStartDialog(),
]);
