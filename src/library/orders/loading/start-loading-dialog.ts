import {
  type Action,
  actionBar,
  bound,
  callbackAction,
  type Dialog,
  type DialogValues,
  dialogView,
  type Nothing,
  observe,
  openStartDialog,
  requestModel,
  runRequest,
  select,
  setDialogValue,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { LoadingDirection } from "#services/visits/visits.ts";
import { tellOutcome } from "../../commands.ts";
import { positionSelect } from "../../selects.ts";

interface StartLoadingValues {
  availablePositions?: Position[];
  availableHandlingUnitsResponse?: { trailers?: HandlingUnit[] };
  resourceInformation?: ResourceInformation | null;
  selectedPosition?: Position | null;
  selectedHandlingUnit?: HandlingUnit | null;
  positionValidation?: boolean;
  handlingUnitValidation?: boolean;
}
export type StartLoading = DialogValues<StartLoadingValues>;

/** A trailer is loaded or unloaded where it stands. `before` is opened above the empty form. */
export const startLoadingDialog =
  (
    direction: LoadingDirection,
    before?: (form: StartLoading) => Action | Nothing,
  ): Dialog<object> =>
  (values: StartLoading) => {
    const { availablePositions, availableHandlingUnitsResponse, resourceInformation } = values;
    const { selectedPosition, selectedHandlingUnit } = values;
    const dialog = `start-${direction === "LOADING" ? "loading" : "unloading"}-handlingunit`;
    values.availablePositions = requestModel(MasterDataApi.getTrailerPositions({}));
    values.availableHandlingUnitsResponse = requestModel(
      ResourceApi.getHandlingUnitsForLoading({ direction }),
    );
    values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}));
    // Only a place that the list offers: the user would not see any other.
    const preset = () => {
      const here = resourceInformation.value?.lastPosition?.code;
      const place = availablePositions.value?.find(({ code }) => code === here);
      return place && !selectedPosition.value && setDialogValue(selectedPosition, place);
    };
    observe([availablePositions], preset);
    observe([resourceInformation], preset);

    const start = callbackAction(() => {
      const [trailer, position] = [selectedHandlingUnit.value, selectedPosition.value];
      return (
        trailer &&
        position &&
        runRequest({
          request: ResourceApi.startLoadingHandlingUnit({
            key: trailer.key,
            startLoadingRequest: { direction, position: position.code },
          }),
          onSuccess: (answer) => [
            openStartDialog(),
            tellOutcome(answer, `zib.${dialog}.dialog.toast.succes`),
          ],
        })
      );
    });
    return dialogView({
      id: `${dialog}-dialog`,
      header: { title: `zib.${dialog}.dialog.title` },
      reads: [
        availableHandlingUnitsResponse,
        whileMissing(availablePositions),
        whileMissing(resourceInformation),
      ],
      onShow: (isFirst) => isFirst && before?.(values),
      content: [
        positionSelect({
          id: `${dialog}-selectposition`,
          label: `zib.${dialog}.dialog.selectposition.label`,
          sheetTitle: `zib.${dialog}.dialog.selectposition.title`,
          items: availablePositions,
          data: selectedPosition,
          required: true,
          isValid: values.positionValidation,
        }),
        select<HandlingUnit>({
          id: `${dialog}-selecthandlingunit`,
          label: `zib.${dialog}.dialog.selecthandlingunit.label`,
          sheetTitle: `zib.${dialog}.dialog.selecthandlingunit.title`,
          items: availableHandlingUnitsResponse.member("trailers"),
          title: "key",
          data: selectedHandlingUnit,
          required: true,
          isValid: values.handlingUnitValidation,
        }),
      ],
      footer: actionBar({
        id: `${dialog}-actionbar`,
        actions: [
          {
            id: `${dialog}-button`,
            label: `zib.${dialog}.dialog.button.label`,
            primary: true,
            isEnabled: bound(
              [values.positionValidation, values.handlingUnitValidation],
              (hasPosition, hasTrailer) => !!hasPosition && !!hasTrailer,
            ),
            action: start,
          },
        ],
      }),
    });
  };
