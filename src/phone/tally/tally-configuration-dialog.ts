import { buildDialogConfig } from "#library/dialog-config.ts";
import { getIcon } from "#library/icons.ts";
import {
  buildAdditionalServiceChoices,
  servicesHidden,
} from "#library/visits/additional-services.ts";
import {
  actionBar,
  bound,
  type ChoiceButton,
  callbackAction,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  localStorageValue,
  openDialog,
  requestModel,
  segmentedButtons,
  showToast,
  textLabel,
  whileMissing,
} from "#platform";
import type { DialogConfiguration } from "#services/basics.ts";
import type { Location } from "#services/master-data/positions.ts";
import {
  type AdditionalService,
  TallyConfigurationControl,
  VisitApi,
} from "#services/visits/visit-api.ts";
import { LoadingDirection, type TransportMeans } from "#services/visits/visits.ts";
import { TallySelectVisitDialog, visitsFor } from "./tally-select-visit-dialog.ts";

interface ConfigurationValues {
  additionalServices?: AdditionalService[];
  availableTransportMeans?: TransportMeans[];
  dialogConfigResponse?: DialogConfiguration;
  userLocation?: Location;
  loadingDirection?: LoadingDirection | null;
  transportMeans?: TransportMeans | null;
  servicesTypes?: string[];
}

const directionButton = (value: LoadingDirection, id: string): ChoiceButton<LoadingDirection> => ({
  id,
  value,
  title: `zib.${value}`,
  icon: getIcon("LoadingDirection", value),
});
const meansButton = (value: TransportMeans, id: string): ChoiceButton<TransportMeans> => ({
  id,
  value,
  title: `zib.${value}`,
  icon: getIcon("TransportMeans", value),
});

/** There is room for so many buttons. */
const offeredMeans = 4;

/** The backend names the choices of this yard; without any, there are all. */
export function offeredChoices(
  config: DialogConfiguration | undefined,
  available: readonly TransportMeans[] | undefined,
) {
  const { dynamicControls: on } = buildDialogConfig(
    config,
    undefined,
    undefined,
    TallyConfigurationControl,
  );
  const directions = [
    on.TRANSPORTDIRECTION_LOADING && directionButton("LOADING", "loading"),
    on.TRANSPORTDIRECTION_UNLOADING && directionButton("UNLOADING", "unloading"),
  ].filter((button) => !!button);
  const means = [
    on.TRANSPORTMEAN_TRAIN && meansButton("TRAIN", "transport_means_train"),
    on.TRANSPORTMEAN_TRACK && meansButton("TRUCK", "transport_means_track"),
    on.TRANSPORTMEAN_VESSEL && meansButton("VESSEL", "transport_means_vessel"),
  ].filter((button) => !!button);
  return {
    directions: directions.length
      ? directions
      : Object.values(LoadingDirection).map((value) => directionButton(value, value)),
    means: means.length
      ? means
      : (available ?? []).slice(0, offeredMeans).map((value) => meansButton(value, value)),
  };
}

/** Which way, and with what? */
export function TallyConfigurationDialog(
  values: DialogValues<ConfigurationValues>,
  { isYzf = false }: { isYzf?: boolean },
): DialogView {
  const { loadingDirection, transportMeans, servicesTypes, userLocation } = values;
  if (!isYzf) values.additionalServices = requestModel(VisitApi.getAddtionalServices({}));
  values.availableTransportMeans = requestModel(VisitApi.getTransportMeans({}));
  values.dialogConfigResponse = requestModel(VisitApi.getTallyConfigurationDialogConfig({}));
  values.userLocation = localStorageValue<Location>("userLocation");
  const offered = bound(
    [values.dialogConfigResponse, values.availableTransportMeans],
    offeredChoices,
  );

  const chooseVisit = callbackAction(() => {
    const [direction, means] = [loadingDirection.value, transportMeans.value];
    if (!direction || !means) return;
    const parameter = {
      direction,
      transportMeans: means,
      selectedServices: servicesTypes,
      isYzf,
      userLocation: userLocation.value,
    };
    return conditionalAction([visitsFor(parameter)], (visits) =>
      visits?.length
        ? openDialog({ dialog: TallySelectVisitDialog, parameter })
        : showToast({ message: "zib.noVisits", type: "WARNING" }),
    );
  });
  return dialogView({
    id: "tally-configuration-dialog",
    markForGoBackAction: true,
    reads: [
      values.additionalServices,
      values.availableTransportMeans,
      values.dialogConfigResponse,
    ].map(whileMissing),
    header: { title: "zib.dialog.tallyConfiguration.title" },
    content: [
      textLabel({ id: "select-loading-type", text: "zib.selectLoadingType" }),
      segmentedButtons<LoadingDirection>({
        id: "loading-direction",
        data: loadingDirection,
        buttons: bound([offered], ({ directions }) => directions),
      }),
      textLabel({ id: "select-transport-mean", text: "zib.selectTransportMeans" }),
      segmentedButtons<TransportMeans>({
        id: "transport-means",
        data: transportMeans,
        buttons: bound([offered], ({ means }) => means),
      }),
      textLabel({
        id: "select-services",
        text: "zib.selectAddtionalServices",
        hidden: servicesHidden(loadingDirection),
      }),
      buildAdditionalServiceChoices(values),
    ],
    footer: actionBar({
      actions: [
        {
          id: "confirm",
          label: "zib.confirm",
          primary: true,
          isEnabled: bound(
            [loadingDirection, transportMeans],
            (direction, means) => !!direction && !!means,
          ),
          action: chooseVisit,
        },
      ],
    }),
  });
}
