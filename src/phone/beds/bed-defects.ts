// What is broken on a bed.
import { catalogueSelect } from "#library/selects.ts";
import {
  actionBar,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  openDialog,
  requestModel,
  textLabel,
  whileMissing,
} from "#platform";
import { BedApi, type BedDefect, type BedDefectType } from "#services/bed-api.ts";
import {
  type BedParameters,
  type BedReportValues,
  bedIdValueOutput,
  bedPositionSelect,
  bedRemark,
  remarkOf,
  reportBar,
  takeBed,
} from "./bed-controls.ts";

/**
 * The scanned bed is shown together with its defects, and nothing is reported from here. The
 * position select is readonly and gets its value from takeBed; bedPositions is not loaded for it.
 * Adding a defect happens in AddDefectDialog, opened as a modal with the same scanned answer, so
 * that it can run takeBed for itself.
 */
export function DefectBedDialog(
  values: DialogValues<BedReportValues & { defects?: BedDefect[] }>,
  { bedInformation }: BedParameters,
): DialogView {
  takeBed(values, { bedInformation });
  // takeBed has to come first because it fills bedId, which names the bed whose defects are asked
  // for.
  values.defects = requestModel(BedApi.getBedDefects({ bedId: values.bedId }));
  return dialogView({
    id: "defect-bed",
    header: { title: "zib.defect-bed-dialog.title" },
    reads: [values.defects],
    content: [
      bedIdValueOutput(values),
      bedPositionSelect(values, true),
      textLabel({ id: "bed-damages-header", text: "zib.defect-bed-dialog.bed-damages.title" }),
      list<BedDefect>({
        id: "damages",
        data: values.defects,
        listItem: ({ damageType, remark }) =>
          listItem({ title: damageType.name, subTitle: remark }),
        noDataInfo: { title: "zib.defect-bed-dialog.bed-damages.empty-list" },
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "add-defect",
          label: "zib.defect-bed-dialog.add-damage-action.label",
          primary: true,
          action: openDialog({
            dialog: AddDefectDialog,
            transition: "modal",
            parameter: { bedInformation },
          }),
        },
      ],
    }),
  });
}

interface AddDefectValues extends BedReportValues {
  defectTypes?: BedDefectType[];
  selectedDefectType?: BedDefectType | null;
  /**
   * Nothing here sets this: it goes to the select as isValid and to reportBar as one of its needs,
   * so the button stays disabled until it is true.
   */
  defectTypeValidation?: boolean;
}
function AddDefectDialog(
  values: DialogValues<AddDefectValues>,
  parameters: BedParameters,
): DialogView {
  // Taking the models out before takeBed is fine, since takeBed writes into bedId.value and leaves
  // the model itself in place.
  const { bedId, selectedDefectType } = values;
  takeBed(values, parameters);
  // Only the key of the chosen type is sent. The report ends with closeModalSession instead of
  // reportBar's default, so the user is back at the list of defects and not at the scan.
  values.defectTypes = requestModel(BedApi.getBedDefectTypes({}));
  return dialogView({
    id: "add-defect",
    header: { title: "zib.add-defect-dialog.title" },
    content: [
      catalogueSelect<BedDefectType>({
        id: "defect-type",
        label: "zib.add-defect-dialog.defect-type.label",
        items: values.defectTypes,
        data: selectedDefectType,
        required: true,
        isValid: values.defectTypeValidation,
      }),
      bedRemark(values),
    ],
    readonly: values.unanswered,
    reads: [whileMissing(values.defectTypes)],
    footer: reportBar(values, {
      id: "add-defect",
      label: "zib.add-defect-dialog.add-defect-action.label",
      needs: [bedId, values.defectTypeValidation],
      request: BedApi.addDefect({
        bedId,
        request: { damageType: selectedDefectType.member("key"), remark: remarkOf(values) },
      }),
      success: "zib.add-defect-dialog.toast.success",
      next: closeDialog({ closeModalSession: true }),
    }),
  });
}
