import { showSuccessToast } from "#library/commands.ts";
import {
  bound,
  button,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  requestModel,
  returnToDialog,
  runRequest,
  select,
  setDialogValue,
  textInput,
  whileMissing,
} from "#platform";
import { MasterDataApi, type ReasonType } from "#services/master-data/master-data-api.ts";
import type { Location } from "#services/master-data/positions.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { LoadingDirection, Trip } from "#services/visits/visits.ts";

interface RefuseValues {
  reasons?: { reasonTypes: ReasonType[] };
  locations?: { locations?: Location[] };
  selectedReasonType?: ReasonType | null;
  remark?: string | null;
  returnLocation?: Location | null;
}
interface RefuseParameters {
  direction: LoadingDirection;
  selectedWagon: Trip;
  handlingUnit: HandlingUnit;
  /** The caller's: what is refused is not reported with the railcar. */
  marked: DataModel<HandlingUnit[] | undefined>;
}

/** Why does the vehicle not go on its railcar, or where does it go back to? */
export function RailLoadingRefuseDialog(
  values: DialogValues<RefuseValues>,
  { direction, selectedWagon, handlingUnit, marked }: RefuseParameters,
): DialogView {
  const { selectedReasonType, remark, returnLocation } = values;
  const refuse = `zib.load-remove.context-menu-action.refuse-${direction.toLowerCase()}`;
  values.reasons = requestModel(MasterDataApi.getReasons({}));
  const isLoading = direction === "LOADING";
  if (!isLoading) values.locations = requestModel(MasterDataApi.getLocations({}));

  return dialogView({
    id: "rail-loading-refuse-dialog",
    reads: [whileMissing(values.reasons), whileMissing(values.locations)],
    header: { title: `${refuse}.label`, subTitle: handlingUnit.key },
    content: [
      select<ReasonType>({
        id: "reason",
        label: "zib.load-remove.refuse-dialog.reason.select.label",
        items: bound([values.reasons], (answer) => answer?.reasonTypes),
        title: "name",
        description: "description",
        data: selectedReasonType,
        required: true,
      }),
      isLoading
        ? textInput({
            id: "remark",
            label: "zib.load-remove.refuse-dialog.remark.label",
            data: remark,
          })
        : select<Location>({
            id: "return-location",
            label: "zib.load-remove.refuse-dialog.unloading-refuse.location",
            items: bound([values.locations], (answer) => answer?.locations),
            title: "code",
            description: "name",
            data: returnLocation,
          }),
    ],
    footer: button({
      id: "refuse-button",
      label: `${refuse}.label`,
      primary: true,
      isEnabled: bound([selectedReasonType], (reason) => !!reason),
      action: callbackAction(() =>
        runRequest({
          request: VisitApi.refuseHandlingUnit({
            request: {
              handlingUnitCode: handlingUnit.key,
              visitCode: selectedWagon.key,
              reasonCode: selectedReasonType.value?.key ?? "",
              returnLocationCode: returnLocation.value?.code,
              remark: remark.value || undefined,
            },
          }),
          onSuccess: () => [
            setDialogValue(
              marked,
              marked.value?.filter(({ key }) => key !== handlingUnit.key),
            ),
            showSuccessToast(`${refuse}.success.message`),
            returnToDialog({ dialogId: "rail-loading-dialog" }),
          ],
        }),
      ),
    }),
  });
}
