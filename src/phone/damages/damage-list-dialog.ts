import {
  type Action,
  actionBar,
  type DialogValues,
  type DialogView,
  dialogView,
  requestModel,
  showToast,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import {
  addDamageEntry,
  type DamageListFrame,
  type DamageListValues,
  damageListContent,
} from "./damage-list.ts";

export interface DamageListParameters extends DamageListFrame {
  /** For a unit that is just being received: the only way on is to finish that. */
  hideBackButtonAndMainMenu?: boolean;
  /** What follows the end of receiving. */
  postReceiveActions?: readonly Action[];
}

/** All damages of one unit. */
export function DamageListDialog(
  values: DialogValues<DamageListValues>,
  parameters: DamageListParameters,
): DialogView {
  const { vin, useCase, hideBackButtonAndMainMenu, postReceiveActions = [] } = parameters;
  const isReceived = useCase === "RECEIVEHANDLINGUNIT";
  values.damages = requestModel(DamageApi.getDamagesForHandlingUnit({ key: vin.key }));
  values.additionalFieldsResponse = requestModel(
    MasterDataApi.getAdditionalDataDamageCapture({ key: "" }),
  );
  return dialogView({
    id: "damage-list-dialog",
    header: { title: "zib.dialog.damagelist.title" },
    disableMenu: hideBackButtonAndMainMenu,
    markForGoBackAction: true,
    reads: [values.damages, whileMissing(values.additionalFieldsResponse)],
    content: damageListContent(vin, values),
    footer: actionBar({
      id: "damage-capture-actions",
      actions: [
        { ...addDamageEntry(values, parameters), primary: !isReceived },
        isReceived && {
          id: "finish-receive-button",
          label: "zib.capture-damage.finish-receive.button",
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
