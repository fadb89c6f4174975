import { column, type DialogView, dialogView, iconButton, openDialog } from "#platform";
import { FinishShuttleDialog } from "./finish-shuttle-dialog.ts";
import { StartShuttleDialog } from "./start-shuttle-dialog.ts";

/** For shuttles that run without a route. */
export const ShuttleMenuDialog = (): DialogView =>
  dialogView({
    id: "shuttle-menu-dialog",
    header: { title: "zib.dialog.shuttle.title" },
    content: column({
      content: [
        iconButton({
          id: "start-shuttle",
          label: "zib.shuttle.start-shuttle",
          icon: { id: "start-icon", glyph: "play" },
          action: openDialog({ dialog: StartShuttleDialog }),
        }),
        iconButton({
          id: "finish-shuttle",
          label: "zib.shuttle.finish-shuttle",
          icon: { id: "finish-icon", glyph: "flag" },
          action: openDialog({ dialog: FinishShuttleDialog }),
        }),
      ],
    }),
  });
