import {
  type Action,
  actionBar,
  bound,
  type Control,
  type DialogValues,
  type DialogView,
  dialogView,
  globalValues,
  iconButton,
  openDialog,
  showToast,
} from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { HandlingUnitActionType } from "#services/units/unit-requests.ts";
import { DamageListDialog } from "../damages/damage-list-dialog.ts";
import { VinHoldsDialog } from "../holds/vin-holds-dialog.ts";

/** The vehicle is received; what else is there to say about it? */
export function AdvancedReceiveFurtherDataDialog(
  _: DialogValues<object>,
  { vin, postReceiveActions }: { vin: HandlingUnit; postReceiveActions: readonly Action[] },
): DialogView {
  const entries: Record<HandlingUnitActionType, Control> = {
    DAMAGE: iconButton({
      id: "open-damage-input-button",
      label: "zib.advanced-receive-further-data.open-damage-input.button",
      icon: { id: "open-damage-input-icon", glyph: "damage" },
      action: openDialog({
        dialog: DamageListDialog,
        parameter: { vin, useCase: "RECEIVEHANDLINGUNIT", postReceiveActions },
      }),
    }),
    HOLD: iconButton({
      id: "open-hold-input-button",
      label: "zib.advanced-receive-further-data.open-hold-input.button",
      icon: { id: "open-hold-input-icon", glyph: "hold" },
      action: openDialog({ dialog: VinHoldsDialog, parameter: { handlingUnit: vin } }),
    }),
  };
  return dialogView({
    id: "advanced-receive-further-data",
    header: { title: "zib.advanced-receive-further-data.title" },
    hideBackButton: true,
    content: bound([globalValues.huActions], (actions) => actions?.map((name) => entries[name])),
    footer: actionBar({
      id: "further-data-action-bar",
      actions: [
        {
          id: "further-data-receive-handling-unit",
          label: "zib.advanced-receive-further-data.finish-receive.button",
          primary: true,
          action: [
            showToast({ message: "zib.advanced-receive.successfully-received.toast" }),
            ...postReceiveActions,
          ],
        },
      ],
    }),
  });
}
