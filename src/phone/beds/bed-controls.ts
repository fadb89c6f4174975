// What the reports about a bed are made of.
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  type Action,
  actionBar,
  type BackendRequest,
  bound,
  type Control,
  type DataModel,
  type DialogValues,
  observe,
  outputField,
  requestModel,
  returnToDialog,
  runRequest,
  setDialogValue,
  showToast,
  textInput,
} from "#platform";
import { type Bed, BedApi } from "#services/bed-api.ts";
import type { Position } from "#services/master-data/positions.ts";

export interface BedParameters {
  /** The backend's answer for the bed that was scanned. */
  bedInformation: { bedInformation?: Bed };
}

export interface BedReportValues extends CreatingValues {
  /** As the office knows it now. */
  bed?: BedParameters["bedInformation"];
  bedId?: string;
  bedPositions?: Position[];
  selectedBedPosition?: Position | null;
  positionValidation?: boolean;
  remark?: string | null;
}
type Values = DialogValues<BedReportValues>;

/** The report begins with what is known of the bed. When that changes, what the user has chosen stays. */
export function takeBed(values: Values, { bedInformation: scanned }: BedParameters) {
  const { bedId, selectedBedPosition } = values;
  let known = scanned.bedInformation?.currentPosition;
  bedId.value = scanned.bedInformation?.bedId;
  selectedBedPosition.value = known;
  values.bed = requestModel(BedApi.getBedInformation({ bedId: bedId.value ?? "" }), {
    fallbackValue: scanned,
    isKnown: true,
  });
  observe([values.bed], (now) => {
    const before = known;
    known = now?.bedInformation?.currentPosition ?? before;
    return (
      selectedBedPosition.value?.code === before?.code && setDialogValue(selectedBedPosition, known)
    );
  });
}

export const bedIdValueOutput = ({ bedId }: Values): Control =>
  outputField({ id: "bedId", label: "zib.bedhandling.bed-id.label", value: bedId });

export const bedPositionSelect = (values: Values, readonly = false): Control =>
  catalogueSelect<Position>({
    id: "bed-position",
    label: "zib.bedhandling.bed-position.label",
    items: values.bedPositions,
    data: values.selectedBedPosition,
    required: true,
    isValid: values.positionValidation,
    readonly,
  });

export const bedRemark = ({ remark }: Values): Control =>
  textInput({ id: "remark", label: "zib.bedhandling.remark.label", data: remark });

/** An emptied field is no remark. */
export const remarkOf = ({ remark }: Values) => bound([remark], (typed) => typed || undefined);

interface ReportButtonOptions {
  id: string;
  label: string;
  /** All that the report can't do without. */
  needs: readonly DataModel<unknown>[];
  request: BackendRequest<void>;
  success: string;
  /** Back to where the next bed is scanned, when left out. */
  next?: Action;
}
export const reportBar = (
  values: Values,
  { needs, request, success, next = returnToDialog(), ...button }: ReportButtonOptions,
): Control =>
  actionBar({
    id: "action-bar",
    actions: [
      creatingButton(values, {
        ...button,
        primary: true,
        isEnabled: bound(needs, (...given) => given.every(Boolean)),
        create: runRequest({ request, onSuccess: [showToast({ message: success }), next] }),
      }),
    ],
  });
