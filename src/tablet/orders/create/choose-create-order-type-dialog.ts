import { type DialogView, dialogView, iconButton, openDialog } from "#platform";
import { CreateWorkOrderDialog } from "./create-work-order-dialog.ts";

export function ChooseCreateOrderTypeDialog(): DialogView {
  return dialogView({
    id: "choose-create-order-type-dialog",
    header: { title: "zib.choose-create-work-order-type-dialog.title" },
    content: iconButton({
      id: "create-work-order",
      label: "zib.choose-create-order-type-dialog.create-work-order.button",
      icon: { id: "create-work-order-icon", glyph: "truck" },
      action: openDialog({ dialog: CreateWorkOrderDialog }),
    }),
  });
}
