import { additionalDataOutputControls } from "#library/additional-data.ts";
import { displayNameOf, formatDisplayName, formatMakeAndModel } from "#library/formatters.ts";
import { isYzfSystem } from "#library/session/session-values.ts";
import { ownUnitScan, refuseInvalidVin, unknownVin } from "#library/yard/unit-scan.ts";
import {
  type Action,
  bound,
  button,
  type Control,
  callbackAction,
  circumstance,
  connectionTypeModel,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  type GpsPosition,
  globalValues,
  gpsLocation,
  localStorageValue,
  observe,
  openDialog,
  roleAccessItemsModel,
  row,
  runRequest,
  type Step,
  setDialogValue,
  showToast,
  text,
  textInput,
  unlessAtWork,
  vinInput,
} from "#platform";
import type { AdditionalDataValue } from "#services/basics.ts";
import type { Location, Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { CreateHandlingUnitForReceivingDialog } from "./create-handling-unit-for-receiving-dialog.ts";

interface ReceiveCargoValues {
  vin?: string | null;
  /** Whoever gets in here is received. */
  selectedVin?: HandlingUnit | null;
  scannedVinsCount?: number;
  selectedLocation?: Location;
  gps?: GpsPosition;
  nextPosition?: Position;
  additionalData?: AdditionalDataValue[];
  /** On a YZF system, where places have no codes, the user describes the place. */
  positionRemark?: string | null;
}
type Values = DialogValues<ReceiveCargoValues>;

export interface ReceiveCargoParameters {
  /** Missing on a YZF system. */
  receivingPosition?: Position;
}

/** Receives one unit after the other: the scan is the command. */
export function ReceiveCargoDialog(
  values: Values,
  { receivingPosition }: ReceiveCargoParameters,
): DialogView {
  const { selectedVin, scannedVinsCount } = values;
  values.selectedLocation = localStorageValue("userLocation");
  values.gps = gpsLocation();
  scannedVinsCount.value = 0;
  let counted: string | undefined;
  observe([selectedVin], (unit) => {
    if (!unit) return;
    const isNext = unit.key !== counted;
    counted = unit.key;
    return [
      isNext && setDialogValue(scannedVinsCount, (scannedVinsCount.value ?? 0) + 1),
      receive(values, unit, receivingPosition),
    ];
  });
  return dialogView({
    id: "receive-cargo-dialog",
    header: {
      title: text(
        "zib.dialog.receiveCargo.title",
        bound(
          [featureFlagModel("RECEIVECARGOSCANNEDVINCOUNTER"), scannedVinsCount],
          (isCounting, count) => (isCounting ? `(${count})` : ""),
        ),
      ),
      ribbon: bound([selectedVin, roleAccessItemsModel()], (unit, rights) => ({
        title: formatDisplayName(unit),
        description: formatMakeAndModel(unit, rights) || "...",
        color: "dark-blue" as const,
      })),
    },
    content: bound([connectionTypeModel(), values.additionalData], (type, additionalData) =>
      isYzfSystem(type)
        ? placeByWords(values)
        : [
            shown("receiving-position", "zib.currentReceivingPosition", receivingPosition?.name),
            shown(
              "next-hu-position",
              "zib.nextPlannedCargoPosition",
              bound([values.nextPosition], formatDisplayName),
            ),
            colorOf(values),
            ...additionalDataOutputControls(additionalData),
          ],
    ),
    footer: vinInput({
      id: "vin",
      label: "zib.performscan",
      data: values.vin,
      keepFocus: true,
      inTurn: true,
      fillsList: true,
      action: findOrCreate(values, receivingPosition),
    }),
  });
}

const shown = (id: string, label: string, preset: Parameters<typeof textInput>[0]["preset"]) =>
  textInput({ id, label, preset, readonly: true });
const colorOf = ({ selectedVin }: Values) =>
  shown(
    "hu-color",
    "zib.color",
    bound([selectedVin], (unit) => formatDisplayName(unit?.color)),
  );

const placeByWords = (values: Values): Control[] => {
  const { selectedVin, positionRemark } = values;
  return [
    shown("location", "zib.location", bound([values.selectedLocation], displayNameOf)),
    row({
      content: [
        textInput({ id: "position-remark", label: "zib.positionRemark", data: positionRemark }),
        button({
          id: "receive-with-remark",
          icon: { id: "check", glyph: "check" },
          iconOnly: true,
          label: "zib.confirm",
          isEnabled: bound([selectedVin, positionRemark], (unit, remark) => unit && remark?.trim()),
          // The next unit is being looked up: the place is not that of the one before.
          action: unlessAtWork(
            callbackAction(
              () =>
                selectedVin.value &&
                runRequest({
                  request: receiveRequest(values, selectedVin.value, positionRemark.value),
                  onSuccess: showToast({ message: "zib.updatedPositionDescriptionForHu" }),
                }),
            ),
          ),
        }),
      ],
    }),
    colorOf(values),
  ];
};

// ---- From the scan to the unit

const findOrCreate = ({ vin, selectedVin }: Values, position: Position | undefined): Step =>
  ownUnitScan({
    scanned: vin,
    selected: selectedVin,
    search: (search) => HandlingUnitApi.searchHandlingUnitsReceive({ search }),
    onMissing: (scannedVin, result) =>
      result?.createHandlingUnit
        ? refuseInvalidVin(vin, scannedVin, globalValues.vinValidators.value) ||
          openDialog({
            dialog: CreateHandlingUnitForReceivingDialog,
            transition: "modal",
            parameter: { position, scannedVin, selectedVin },
          })
        : unknownVin,
  });

// ---- Receiving it

/** `position`: a code, or on a YZF system the user's words. */
function receiveRequest(
  { selectedLocation, gps }: Values,
  { key }: HandlingUnit,
  position: string | null | undefined,
) {
  const coords = gps.value?.coords;
  return HandlingUnitApi.receiveHandlingUnit({
    key,
    request: {
      position: position ?? undefined,
      location: isYzfSystem(connectionTypeModel().value) ? selectedLocation.value?.key : undefined,
      gpsCoordinates: coords && circumstance(coords),
    },
  });
}

function receive(
  values: Values,
  unit: HandlingUnit,
  receivingPosition: Position | undefined,
): Action {
  const { nextPosition, additionalData } = values;
  const message =
    unit.handlingUnitStatus === "ON_TERMINAL"
      ? "zib.cargoPositionUpdated"
      : isYzfSystem(connectionTypeModel().value)
        ? "zib.cargoReceivedSuccessfully"
        : "zib.cargoReceivedAtCurrentPosition";
  return [
    // Else the driver takes this unit to the place of the one before.
    setDialogValue(nextPosition, undefined),
    setDialogValue(additionalData, undefined),
    runRequest({
      request: receiveRequest(values, unit, receivingPosition?.code),
      onSuccess: (answer) => [
        setDialogValue(nextPosition, answer?.handlingUnit?.nextPosition),
        setDialogValue(additionalData, answer?.additionalData),
        showToast({ message }),
      ],
    }),
  ];
}
