import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { findColor } from "#library/icons.ts";
import { followUnit } from "#library/yard/look-up-unit.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type ActionBarOptions,
  actionBar,
  badge,
  bound,
  type Control,
  callbackAction,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  localStorageValue,
  observe,
  openDialog,
  outputField,
  row,
  runRequest,
  type Step,
  scanInput,
  setDialogValue,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { HandlingUnitInfoDialog } from "./handling-unit-info-dialog.ts";
import { LinkDriverDialog } from "./link-driver-dialog.ts";
import { nextVehicle } from "./move-order-dialog.ts";

interface LinkVinToDriverValues {
  /** Where the user began to work: vehicles that are only announced are received there. */
  receivedPosition?: Position;
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
  /** The same as it is now. */
  vehicle?: HandlingUnit;
}
type Values = DialogValues<LinkVinToDriverValues>;

/** Which vehicle does a driver get? */
export function LinkVinToDriverDialog(values: Values): DialogView {
  const { scannedHandlingUnit, selectedHandlingUnit, vehicle } = values;
  values.receivedPosition = localStorageValue("login.position");
  observe([selectedHandlingUnit], (unit) => [
    setDialogValue(vehicle, unit ? followUnit(unit) : undefined),
    unit && setDialogValue(scannedHandlingUnit, displayNameOf(unit)),
  ]);
  return dialogView({
    id: "link-vin-to-driver-dialog",
    header: { title: "zib.link-vin-to-driver.title" },
    markForGoBackAction: true,
    reads: [vehicle],
    onShow: (_, reloadHint) =>
      reloadHint === nextVehicle && [
        setDialogValue(scannedHandlingUnit, undefined),
        setDialogValue(selectedHandlingUnit, undefined),
      ],
    content: [
      scanInput({
        id: "handling-unit-scanned",
        label: "zib.performscan",
        data: scannedHandlingUnit,
        keepFocus: true,
        keepScannedValue: true,
        found: [selectedHandlingUnit],
        action: scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsLinkVinToDriver, values),
      }),
      column({ content: bound([vehicle], (unit) => unit && vehicleDetails(unit)) }),
    ],
    footer: actionBar({
      id: "link-vin-to-driver-action",
      actions: bound([vehicle], (unit) => unit && waysOn(values, unit)),
    }),
  });
}

const vehicleDetails = (unit: HandlingUnit): Control[] => {
  const { handlingUnitStatus: status } = unit;
  const field = (id: string, label: string, value: string | undefined) =>
    outputField({ id, label, value });
  return [
    heading({
      id: "vehicle-details",
      text: "zib.link-vin-to-driver.vehilce-details.header",
      style: "form-header",
    }),
    row({
      content: [
        field("model", "zib.link-vin-to-driver.model.label", unit.model),
        field("color", "zib.link-vin-to-driver.color.label", unit.color),
      ],
    }),
    badge({
      id: "status",
      label: "zib.link-vin-to-driver.status.label",
      value: status && `HandlingUnitStatus.${status}`,
      color: findColor("HandlingUnitStatus", status) ?? "red",
    }),
    field(
      "destination",
      "zib.link-vin-to-driver.destination.label",
      formatDisplayName(unit.nextDestination),
    ),
    field("dealer", "zib.link-vin-to-driver.dealer.label", formatDisplayName(unit.dealer)),
  ];
};

/** Only a vehicle that is here can be handed over. */
const waysOn = (values: Values, unit: HandlingUnit): ActionBarOptions["actions"] => [
  {
    id: "show-vin-details",
    label: "zib.link-vin-to-driver-dialog.show-vin-details.label",
    action: openDialog({ dialog: HandlingUnitInfoDialog, parameter: { handlingUnit: unit } }),
  },
  unit.handlingUnitStatus === "ANNOUNCED" && {
    id: "receive-vin",
    label: "zib.link-vin-to-driver-dialog.receive-vin.label",
    primary: true,
    action: receive(values, unit),
  },
  unit.handlingUnitStatus === "ON_TERMINAL" && {
    id: "link-vin-to-driver",
    label: "zib.link-vin-to-driver-dialog.link-vin-to-driver.label",
    primary: true,
    action: openDialog({ dialog: LinkDriverDialog, parameter: { handlingUnit: unit } }),
  },
];

const receive = (
  { receivedPosition, selectedHandlingUnit, scannedHandlingUnit }: Values,
  unit: HandlingUnit,
): Step =>
  callbackAction(() => {
    const key = unit.key || (scannedHandlingUnit.value ?? "");
    return runRequest({
      request: HandlingUnitApi.receiveHandlingUnit({
        key,
        request: { position: receivedPosition.value?.code },
      }),
      onSuccess: (answer) => {
        const received = answer?.handlingUnit ?? {
          ...unit,
          key,
          handlingUnitStatus: "ON_TERMINAL" as const,
        };
        return [
          setDialogValue(selectedHandlingUnit, received),
          openDialog({ dialog: LinkDriverDialog, parameter: { handlingUnit: received } }),
        ];
      },
    });
  });
