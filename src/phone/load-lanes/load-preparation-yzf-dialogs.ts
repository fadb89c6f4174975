// Vehicles are put on the load lanes from which dealer tours leave.

import { showSuccessToast } from "#library/commands.ts";
import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  column,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  globalValues,
  localStorageValue,
  observe,
  observeActive,
  openDialog,
  outputField,
  requestModel,
  returnToDialog,
  runRequest,
  scanInput,
  select,
  setGlobalValues,
  tagBar,
  textLabel,
} from "#platform";
import type { Location } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { type LoadLane, LoadLaneApi } from "#services/visits/load-lane-api.ts";
import { badgeAdditionalDataFormatter, nextDestinationOf } from "./lane-vehicles.ts";

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** Code of the lane that was chosen last. */
    loadPreparationYzfSelectedLoadLane?: string;
  }
}

interface VehicleScanValues {
  userLocation?: Location;
  loadLanesResponse?: { loadLanes: LoadLane[] };
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
}

export function LoadPreparationYzfVehicleScanDialog(
  values: DialogValues<VehicleScanValues>,
): DialogView {
  const { userLocation, loadLanesResponse, selectedHandlingUnit } = values;
  values.userLocation = localStorageValue<Location>("userLocation");
  values.loadLanesResponse = requestModel(
    LoadLaneApi.getLoadLaneByLocation({ location: userLocation.member("key") as never }),
  );
  observeActive(
    // The lanes are known by then: the one that fits is chosen already.
    [selectedHandlingUnit, loadLanesResponse],
    (handlingUnit) =>
      handlingUnit &&
      openDialog({
        dialog: LoadPreparationYzfVehicleDetailsDialog,
        parameter: { handlingUnit, loadLanes: loadLanesResponse.member("loadLanes") },
      }),
  );
  return dialogView({
    id: "load-preparation-yzf-vehicle-scan",
    header: { title: "zib.load-preparation-yzf-vehicle-scan-dialog.title" },
    markForGoBackAction: true,
    reads: [loadLanesResponse],
    content: scanInput({
      id: "scan-vehicle",
      label: "zib.vin",
      instruction: "zib.scanVehicle",
      data: values.scannedHandlingUnit,
      keepFocus: true,
      action: scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsVinInformation, values),
    }),
  });
}

// ---- Its lane

interface VehicleDetailsParameters {
  handlingUnit: HandlingUnit;
  loadLanes: DataModel<LoadLane[] | undefined>;
}
interface VehicleDetailsValues {
  selectedLoadLane?: LoadLane | null;
}
const texts = "zib.load-preparation-yzf-vehicle-details-dialog.";

/** Where it stands or goes; a vehicle that is nowhere yet follows the one before. */
export function preselectLoadLane(
  { position, nextPosition }: HandlingUnit,
  loadLanes: readonly LoadLane[],
  lastCode: string | undefined,
): LoadLane | undefined {
  const wanted = position?.code ?? nextPosition?.code ?? lastCode;
  return loadLanes.find(({ code }) => code === wanted);
}

function LoadPreparationYzfVehicleDetailsDialog(
  values: DialogValues<VehicleDetailsValues>,
  { handlingUnit, loadLanes }: VehicleDetailsParameters,
): DialogView {
  const { selectedLoadLane } = values;
  selectedLoadLane.value = preselectLoadLane(
    handlingUnit,
    loadLanes.value ?? [],
    globalValues.loadPreparationYzfSelectedLoadLane.value,
  );
  observe(
    [selectedLoadLane],
    (lane) => lane && setGlobalValues({ loadPreparationYzfSelectedLoadLane: lane.code }),
    { atStart: true },
  );
  return dialogView({
    id: "load-preparation-yzf-vehicle-details",
    header: {
      title: `${texts}title`,
      ribbon: {
        title: formatDisplayName(handlingUnit),
        description: displayNameOf(handlingUnit.nextDestination),
        color: "dark-turquoise",
      },
    },
    reads: [loadLanes],
    content: loadPreparationYzfVehicleDetailsContent(values, { handlingUnit, loadLanes }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "save-load-lane",
          label: `${texts}save-load-lane.button.label`,
          primary: true,
          isEnabled: selectedLoadLane,
          action: callbackAction(() => {
            const lane = selectedLoadLane.value;
            return lane && addHandlingUnitToLoadLane(handlingUnit, lane);
          }),
        },
      ],
    }),
  });
}

const badgesOf = badgeAdditionalDataFormatter(({ key }, value) => ({
  id: key,
  value,
  color: "light-orange",
}));

function loadPreparationYzfVehicleDetailsContent(
  { selectedLoadLane }: DialogValues<VehicleDetailsValues>,
  { handlingUnit: unit, loadLanes }: VehicleDetailsParameters,
): Control[] {
  const field = (id: string, value: string | undefined) =>
    outputField({ id, label: `${texts}${id}.label`, value });
  return [
    column({
      content: [
        tagBar({
          id: "badges",
          tags: bound([globalValues.huAdditionalInformation], (all) => badgesOf(all, unit)),
        }),
        field("make", unit.make),
        field("model", unit.model),
        field("color", unit.color),
        field("load-lane", displayNameOf(unit.position) || "-"),
      ],
    }),
    textLabel({ id: "separator", text: "" }),
    select<LoadLane>({
      id: "select-load-lane",
      label: `${texts}select-load-lane.label`,
      items: loadLanes,
      title: formatDisplayName,
      description: nextDestinationOf,
      search: true,
      data: selectedLoadLane,
    }),
  ];
}

const addHandlingUnitToLoadLane = ({ key }: HandlingUnit, { code }: LoadLane): Action =>
  runRequest({
    request: LoadLaneApi.loadLaneAddHandlingUnits({
      request: { loadLaneCode: code, handlingUnitCodes: [key] },
    }),
    onSuccess: showSuccessToast(`${texts}save-load-lane.success.message`, returnToDialog()),
  });
