import { showSuccessToast } from "#library/commands.ts";
import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  callbackAction,
  closePopover,
  type DataModel,
  type DialogValues,
  openPopover,
  type PopoverView,
  popoverView,
  runRequest,
  setDialogValue,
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
  action: openPopover({
    popover: EditVehicleRemarkPopover,
    parameters: { handlingUnit: vehicle, stored: values.huDetailsResponse.member("vpcRemark") },
  }),
});

interface RemarkParameters {
  handlingUnit: HandlingUnit;
  stored: DataModel<string | undefined>;
}
export function EditVehicleRemarkPopover(
  { remark }: DialogValues<{ remark?: string | null }>,
  { handlingUnit, stored }: RemarkParameters,
): PopoverView {
  const oldRemark = stored.value;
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
                // The details say so at once, and whoever goes on with it begins with this one.
                setDialogValue(stored, remark),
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
