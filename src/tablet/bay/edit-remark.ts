import { showSuccessToast } from "#library/commands.ts";
import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  callbackAction,
  closePopover,
  type DialogValues,
  openPopover,
  type PopoverView,
  popoverView,
  runRequest,
  text,
  textArea,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { VehicleAction } from "./vehicle-detail-values.ts";

/** Waits for the stored one: whoever began with an empty field would take it away. */
export const editVehicleRemark: VehicleAction = ({ vehicle, values }) => ({
  id: "edit-vehicle-remark",
  label: "zib.vehicle-details.details.edit-vehicle-remark.label",
  isEnabled: values.huDetailsResponse,
  action: callbackAction(() =>
    openPopover({
      popover: EditVehicleRemarkPopover,
      parameters: {
        handlingUnit: vehicle,
        oldRemark: values.huDetailsResponse.value?.vpcRemark,
      },
    }),
  ),
});

interface RemarkParameters {
  handlingUnit: HandlingUnit;
  oldRemark?: string;
}
export function EditVehicleRemarkPopover(
  { remark }: DialogValues<{ remark?: string | null }>,
  { handlingUnit, oldRemark }: RemarkParameters,
): PopoverView {
  remark.value = oldRemark;
  return popoverView({
    id: "edit-vehicle-remark-popover",
    header: {
      title: text("zib.edit-vehicle-remark-popover.header.title", formatDisplayName(handlingUnit)),
    },
    content: textArea({
      id: "remark-input",
      label: "zib.edit-vehicle-remark-popover.input.label",
      data: remark,
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "submit",
          label: "zib.confirm",
          primary: true,
          isEnabled: bound([remark], (entered) => (entered ?? "") !== (oldRemark ?? "")),
          disabledDescription: "form.unchanged",
          action: callbackAction(() =>
            runRequest({
              request: HandlingUnitApi.updateVpcRemark({
                huKey: handlingUnit.key,
                request: { vpcRemark: remark.value ?? "" },
              }),
              onSuccess: [
                showSuccessToast("zib.edit-vehicle-remark-popover.submit.success.message"),
                closePopover(),
              ],
            }),
          ),
        },
      ],
    }),
  });
}
