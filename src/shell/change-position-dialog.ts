import { openStartDialog } from "#platform";
import { changePositionDialog } from "../library/session/change-position.ts";

export const ChangePositionDialog = changePositionDialog(() => openStartDialog());
