import {
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  iconButton,
  openDialog,
  roleAccessItemsModel,
} from "#platform";
import type { AccessRight } from "#services/session/session.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { CreateHandlingOrderDialog } from "./create-handling-order-dialog.ts";
import { CreateMoveOrderDialog } from "./create-move-order-dialog.ts";
import { CreateServiceOrderDialog, type ServiceUseCase } from "./create-service-order-dialog.ts";

export interface ChooseCreateOrderTypeParameters {
  selectedHandlingUnit?: HandlingUnit | null;
  /** The user looks at the unit already, and need not scan it. */
  vinInformationView?: boolean;
  usecase?: ServiceUseCase;
}

export function ChooseCreateOrderTypeDialog(
  _: DialogValues<object>,
  { selectedHandlingUnit, vinInformationView, usecase }: ChooseCreateOrderTypeParameters,
): DialogView {
  const unit = { selectedHandlingUnit, vinInformationView };
  const hiddenWithout = (...rights: AccessRight[]) =>
    bound([roleAccessItemsModel()], (held) => !rights.some((right) => hasAccessRight(held, right)));
  return dialogView({
    id: "choose-create-order-type-dialog",
    header: { title: "zib.choose-create-order-type-dialog.title" },
    content: [
      iconButton({
        id: "create-move-order",
        label: "zib.choose-create-order-type-dialog.create-move-order.button",
        icon: { id: "move-order-icon", glyph: "truck" },
        hidden: hiddenWithout("ZIB.CREATE_ORDER", "ZIB.CREATE_MOVE_ORDER"),
        action: openDialog({ dialog: CreateMoveOrderDialog, parameter: unit }),
      }),
      iconButton({
        id: "create-handling-order",
        label: "zib.choose-create-order-type-dialog.create-handling-order.button",
        icon: { id: "handling-order-icon", glyph: "order" },
        hidden: hiddenWithout("ZIB.CREATE_HANDLING_ORDER"),
        action: openDialog({ dialog: CreateHandlingOrderDialog, parameter: unit }),
      }),
      iconButton({
        id: "create-service-order",
        label: "zib.choose-create-order-type-dialog.create-service-order.button",
        icon: {
          id: "service-order-icon",
          glyph: "car",
          over: { glyph: "wrench", transform: { shrink: 5, up: 6, right: 2 } },
        },
        hidden: !usecase && hiddenWithout("ZIB.CREATE_SERVICE_ORDER"),
        action: openDialog({
          dialog: CreateServiceOrderDialog,
          parameter: { selectedHandlingUnit, usecase },
        }),
      }),
    ],
  });
}
