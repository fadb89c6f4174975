import { now } from "#library/formatters.ts";
import {
  actionBar,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  requestModel,
  returnToDialog,
  setDialogValue,
  whileMissing,
} from "#platform";
import type { DateTime, UseCase } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  addDamageEntry,
  type DamageListValues,
  damageListContent,
} from "../damages/damage-list.ts";
import { type PositionScanReloadHint, reportInspection, scanWithDamageId } from "./inspection.ts";

interface InspectionParameters {
  vin: HandlingUnit;
  /** Where it was scanned. */
  lane?: string;
  slot?: number;
  /** Its position has been reported before. */
  onlyEditDamages?: boolean;
  useCase: UseCase;
  /** The scan's. */
  orderKey: string;
}

/** A look at the vehicle that was just scanned, or at the one before. */
export function DamageListWithPositionScanDialog(
  values: DialogValues<DamageListValues & { start: DateTime }>,
  parameters: InspectionParameters,
): DialogView {
  const { vin, lane = "", slot = 0, onlyEditDamages } = parameters;
  values.damages = requestModel(DamageApi.getDamagesForHandlingUnit({ key: vin.key }));
  values.additionalFieldsResponse = requestModel(
    MasterDataApi.getAdditionalDataDamageCapture({ key: "" }),
  );
  const backToScan = (reloadHint: keyof typeof PositionScanReloadHint) =>
    returnToDialog({ dialogId: scanWithDamageId, reloadHint });
  const finishDamageInspectionAction = callbackAction(() =>
    onlyEditDamages
      ? backToScan("SHOW_DAMAGE_CONFIRMED")
      : reportInspection({ lane, slot }, vin, {
          start: values.start.value,
          onSuccess: backToScan("POSITION_CHANGED_DAMAGE_CONFIRMED"),
        }),
  );
  return dialogView({
    id: "damage-list-with-position-scan-dialog",
    markForGoBackAction: true,
    reads: [values.damages, whileMissing(values.additionalFieldsResponse)],
    onShow: (isFirst) => isFirst && setDialogValue(values.start, now()),
    header: { title: "zib.dialog.damagelist.title" },
    content: damageListContent(vin, values),
    footer: actionBar({
      id: "damage-capture-with-position-scan-actions",
      actions: [
        addDamageEntry(values, parameters),
        {
          id: "finish-damage-inspection",
          label: "zib.finishDamageInspection",
          primary: true,
          action: finishDamageInspectionAction,
        },
      ],
    }),
  });
}
