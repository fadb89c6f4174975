// A bed is dirty, ready for use, or not known to anybody.
import { catalogueSelect } from "#library/selects.ts";
import {
  type DialogValues,
  type DialogView,
  dialogView,
  observe,
  outputField,
  requestModel,
  setDialogValue,
  whileMissing,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import { BedApi } from "#services/bed-api.ts";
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

interface ReleaseBedValues extends BedReportValues {
  bedTypes?: CodeAndName[];
  selectedBedType?: CodeAndName | null;
  bedTypeValidation?: boolean;
}
/**
 * The type is prefilled and locked when the bed has one, while the position can be corrected. The
 * button needs the bed's id, a valid position and a valid type; of the chosen entries only the
 * codes are sent.
 */
export function ReleaseBedDialog(
  values: DialogValues<ReleaseBedValues>,
  parameters: BedParameters,
): DialogView {
  // These three models stay the same objects while takeBed fills them. values.bed is different:
  // takeBed assigns it, so it can only be read afterwards.
  const { bedId, selectedBedPosition, selectedBedType } = values;
  takeBed(values, parameters);
  values.bedPositions = requestModel(BedApi.getBedPositions({}));
  values.bedTypes = requestModel(BedApi.getBedTypes({}));
  // This follows values.bed, so a later answer from the backend changes it too. It serves twice:
  // as the source of the selected type below and as the readonly condition of the select, which a
  // known type locks.
  const bedType = values.bed.member("bedInformation").member("bedType");
  // The scanned answer already stands in values.bed as its fallback, so without atStart the select
  // would stay empty until the type changed. A missing type sets nothing and leaves the choice
  // alone. A new type replaces the selected one, whereas takeBed only moves a position that still
  // equals the one known before.
  observe([bedType], (type) => type && setDialogValue(selectedBedType, type), { atStart: true });
  return dialogView({
    id: "release-bed",
    header: { title: "zib.release-bed-dialog.title" },
    content: [
      bedIdValueOutput(values),
      bedPositionSelect(values),
      catalogueSelect<CodeAndName>({
        id: "release-bed-type",
        label: "zib.release-bed-dialog.bed-type.label",
        items: values.bedTypes,
        data: selectedBedType,
        required: true,
        isValid: values.bedTypeValidation,
        readonly: bedType,
      }),
      bedRemark(values),
    ],
    readonly: values.unanswered,
    reads: [values.bed, whileMissing(values.bedPositions), whileMissing(values.bedTypes)],
    footer: reportBar(values, {
      id: "release-bed",
      label: "zib.release-bed-dialog.release-bed-action.label",
      needs: [bedId, values.positionValidation, values.bedTypeValidation],
      request: BedApi.releaseBed({
        bedId,
        request: {
          bedType: selectedBedType.member("code"),
          currentPosition: selectedBedPosition.member("code"),
          remark: remarkOf(values),
        },
      }),
      success: "zib.release-bed-dialog.toast.success",
    }),
  });
}

interface CleanBedValues extends BedReportValues {
  bedPollutions?: CodeAndName[];
  selectedbedPollution?: CodeAndName | null;
  bedPollutionValidation?: boolean;
}
/**
 * Works like ReleaseBedDialog, but the pollution is not prefilled from the bed. The button
 * therefore starts disabled even when the position is known. Choosing "Stains" and "Disposal"
 * sends the codes STAINS and S9, and an emptied remark is sent as undefined.
 */
export function CleanBedDialog(
  values: DialogValues<CleanBedValues>,
  parameters: BedParameters,
): DialogView {
  const { bedId, selectedBedPosition, selectedbedPollution } = values;
  takeBed(values, parameters);
  values.bedPositions = requestModel(BedApi.getBedPositions({}));
  values.bedPollutions = requestModel(BedApi.getBedPollutions({}));
  return dialogView({
    id: "clean-bed",
    header: { title: "zib.clean-bed-dialog.title" },
    content: [
      bedIdValueOutput(values),
      bedPositionSelect(values),
      catalogueSelect<CodeAndName>({
        id: "clean-bed-pollution",
        label: "zib.clean-bed-dialog.bed-pollution.label",
        items: values.bedPollutions,
        data: selectedbedPollution,
        required: true,
        isValid: values.bedPollutionValidation,
      }),
      bedRemark(values),
    ],
    readonly: values.unanswered,
    reads: [values.bed, whileMissing(values.bedPositions), whileMissing(values.bedPollutions)],
    footer: reportBar(values, {
      id: "clean-bed",
      label: "zib.clean-bed-dialog.clean-bed-action.label",
      needs: [bedId, values.positionValidation, values.bedPollutionValidation],
      request: BedApi.cleanBed({
        bedId,
        request: {
          bedPollution: selectedbedPollution.member("code"),
          currentPosition: selectedBedPosition.member("code"),
          remark: remarkOf(values),
        },
      }),
      success: "zib.clean-bed-dialog.toast.success",
    }),
  });
}

/** Without a code that anybody knows, the office learns where the bed stands. */
export function UnknownBedDialog(values: DialogValues<BedReportValues>): DialogView {
  // takeBed is not called, since there is no scanned bed: the position starts empty and is the
  // only thing the button needs. Success takes reportBar's default way back, which ends at the
  // menu because no scan dialog was opened before.
  values.bedPositions = requestModel(BedApi.getBedPositions({}));
  return dialogView({
    id: "unknown-bed",
    header: { title: "zib.unknown-bed-dialog.title" },
    content: [
      outputField({ id: "hint", label: "", value: "zib.unknown-bed-dialog.hint" }),
      bedPositionSelect(values),
      bedRemark(values),
    ],
    readonly: values.unanswered,
    reads: [whileMissing(values.bedPositions)],
    footer: reportBar(values, {
      id: "unknown-bed",
      label: "zib.unknown-bed-dialog.unknown-bed-action.label",
      needs: [values.positionValidation],
      request: BedApi.unknownBed({
        request: {
          currentPosition: values.selectedBedPosition.member("code"),
          remark: remarkOf(values),
        },
      }),
      success: "zib.unknown-bed-dialog.toast.success",
    }),
  });
}
