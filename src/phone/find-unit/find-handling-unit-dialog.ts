import { finalDeed } from "#library/commands.ts";
import {
  displayCodeOf,
  formatDisplayName,
  formatMakeAndModel,
  formatPosition,
} from "#library/formatters.ts";
import { placeOf, wayToUnitOnMap } from "#library/map-features.ts";
import { isYzfSystem } from "#library/session/session-values.ts";
import { followUnit } from "#library/yard/look-up-unit.ts";
import {
  type ActionBarOptions,
  actionBar,
  type BackendRequest,
  bound,
  type Confirmation,
  type ContextMenu,
  type Control,
  closeDialog,
  column,
  conditionalAction,
  connectionTypeModel,
  type DialogValues,
  type DialogView,
  dialogView,
  type GpsPosition,
  gpsLocation,
  hasAccessRight,
  mapView,
  observe,
  outputField,
  roleAccessItemsModel,
  row,
  runRequest,
  setDialogValue,
  showToast,
  text,
  textInput,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

interface FindHandlingUnitValues {
  gps?: GpsPosition;
  /** Of the device. */
  currentPosition?: GpsPosition;
  hu?: HandlingUnit;
  /** On a YZF system, where places have no codes, the user describes the place. */
  positionRemark?: string | null;
}
type Values = DialogValues<FindHandlingUnitValues>;

/** Leads the user to a vehicle and takes what he found there. */
export function FindHandlingUnitDialog(
  values: Values,
  { handlingUnit }: { handlingUnit: HandlingUnit | undefined },
): DialogView {
  const { gps, currentPosition, hu, positionRemark } = values;
  if (handlingUnit) values.hu = followUnit(handlingUnit);
  values.gps = gpsLocation();
  positionRemark.value = handlingUnit?.position?.name;
  observe(
    [gps],
    (position) => placeOf(position?.coords) && setDialogValue(currentPosition, position),
  );

  const rights = roleAccessItemsModel();
  return dialogView({
    id: "find-handlingunit-dialog",
    header: {
      title: "zib.dialog.findHandlingUnit.title",
      ribbon: bound([hu, rights], (unit, items) => ({
        title: formatDisplayName(unit),
        description: unit ? formatMakeAndModel(unit, items) : "...",
        color: "dark-blue",
      })),
      contextMenu: bound([hu], notFoundMenu),
    },
    reads: [hu],
    content: bound([connectionTypeModel(), hu], (systemType, unit) => [
      keyAndColor(unit),
      isYzfSystem(systemType)
        ? textInput({ id: "position-remark", label: "zib.positionRemark", data: positionRemark })
        : recordedPosition(unit),
      mapView({
        id: "find-hu-map",
        maxInitialZoom: 18,
        features: bound([currentPosition], (user) =>
          wayToUnitOnMap(unit?.gpsCoordinates, user?.coords),
        ),
      }),
    ]),
    footer: actionBar({ id: "find-vehicle-actions", actions: whatWasFound(values) }),
  });
}

const keyAndColor = (unit: HandlingUnit | null | undefined): Control =>
  row({
    noWrap: true,
    content: [
      column({
        flex: "0 1 auto",
        content: textInput({ id: "hu-key", label: "zib.vin", preset: unit?.key, readonly: true }),
      }),
      textInput({ id: "color", label: "zib.color", preset: unit?.color, readonly: true }),
    ],
  });
const recordedPosition = (unit: HandlingUnit | null | undefined): Control =>
  row({
    content: [
      outputField({
        id: "gps-accuracy",
        label: "zib.accuracy",
        value: unit?.gpsCoordinates?.accuracy,
      }),
      outputField({ id: "vin-position", label: "zib.position", value: formatPosition(unit) }),
    ],
  });

const nameOf = (unit: HandlingUnit) =>
  [displayCodeOf(unit), unit.make, unit.model].filter(Boolean).join(" ");

const notFoundMenu = (unit: HandlingUnit | null | undefined): ContextMenu => ({
  title: "zib.vin",
  description: unit?.additionalDetail?.value,
  actions: [
    {
      id: "hu-not-found",
      label: "zib.handlingUnitNotFound",
      action:
        unit &&
        runRequest({
          request: HandlingUnitApi.handlingUnitNotFound({ key: unit.key }),
          onSuccess: [
            closeDialog(),
            showToast({ message: text("zib.handlingUnitMarkedNotFound", displayCodeOf(unit)) }),
          ],
        }),
    },
  ],
});

/** The user stands before the vehicle, or has learnt that it is gone; either way the place is recorded. */
function whatWasFound({
  hu,
  currentPosition,
  positionRemark,
}: Values): ActionBarOptions["actions"] {
  const button = {
    isEnabled: bound([currentPosition, positionRemark], (user, remark) => !!(user || remark)),
    disabledDescription: "bxl.awaitsPosition",
  };
  const record = (
    request: (unit: HandlingUnit) => BackendRequest<void>,
    message: string,
    question?: (unit: HandlingUnit) => Confirmation,
  ) =>
    conditionalAction(
      [hu],
      (unit) =>
        unit &&
        runRequest({
          request: request(unit),
          confirmation: question?.(unit),
          onSuccess: [closeDialog(), showToast({ message: text(message, displayCodeOf(unit)) })],
        }),
    );
  const gpsCoordinates = currentPosition.member("coords");
  const moved = record(({ key, position }) => {
    const isDescribed = isYzfSystem(connectionTypeModel().value);
    const newPosition = (isDescribed ? positionRemark.value : position?.code) ?? undefined;
    const positionChangeParameter = { newPosition, gpsCoordinates };
    return HandlingUnitApi.handlingUnitPositionChange({ key, positionChangeParameter });
  }, "zib.huPositionUpdated");
  const left = record(
    ({ key }) => {
      const request = { position: positionRemark.value ?? undefined, gpsCoordinates };
      return HandlingUnitApi.setHandlingUnitLeft({ key, request });
    },
    "zib.huSetLeftAndPositionUpdated",
    // Who looks for a vehicle has this button under his thumb, and nobody brings the vehicle back.
    (unit) => finalDeed("zib.setLeft", nameOf(unit)),
  );

  return bound([roleAccessItemsModel()], (rights) => [
    hasAccessRight(rights, "ZIB.WKD.HU_POSITION_UPDATE") && {
      ...button,
      id: "hu-pos-update",
      label: "zib.positionUpdate",
      action: moved,
    },
    hasAccessRight(rights, "ZIB.WKD.HU_LEFT") && {
      ...button,
      id: "hu-set-left",
      label: "zib.setLeft",
      primary: true,
      action: left,
    },
  ]);
}
