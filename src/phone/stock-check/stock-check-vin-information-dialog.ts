import { storedDataControls } from "#library/additional-data.ts";
import { refuseScan } from "#library/commands.ts";
import { displayVin } from "#library/formatters.ts";
import { parseScannedPosition } from "#library/scanned-codes.ts";
import { positionSelect } from "#library/selects.ts";
import { gpsField, isGpsTracking } from "#library/yard/gps.ts";
import { changePosition } from "#library/yard/position-change.ts";
import { slotInput } from "#library/yard/slot-input.ts";
import {
  actionBar,
  bound,
  type Control,
  callbackAction,
  type DialogContext,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  globalValues,
  hasAccessRight,
  observe,
  reportFailure,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  scanInput,
  setDialogValue,
  showToast,
  textLabel,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type {
  AdditionalDataAnswer,
  PositionChangeErrorCode,
} from "#services/units/unit-requests.ts";
import { vehicleBlock } from "../vehicles/vehicle-block.ts";
import { vinInfoContextMenu } from "../vehicles/vin-info-menu.ts";
import { StockCheckUseCase } from "./use-case.ts";

interface StockCheckVinInformationValues {
  additionalDataResponse?: AdditionalDataAnswer;
  selectedPosition?: Position | null;
  selectedSlot?: number | null;
  scannedPosition?: string | null;
  driver?: string | null;
  /** The user knows that this place is taken, and agrees. */
  confirmationCode?: PositionChangeErrorCode;
  positionValidation?: boolean;
}
type Values = DialogValues<StockCheckVinInformationValues>;

/** Where does the vehicle stand, or where is it to go? */
export function StockCheckVinInformationDialog(
  values: Values,
  { vin: unit }: { vin: HandlingUnit },
  { useCase }: DialogContext,
): DialogView {
  const { selectedPosition, selectedSlot, confirmationCode, positionValidation } = values;
  const isMove = useCase === StockCheckUseCase.ADHOC_MOVE;
  const rights = roleAccessItemsModel();
  values.additionalDataResponse = requestModel(
    HandlingUnitApi.getAdditionalData({ key: unit.key, useCase: "STOCK_CHECK" }),
    { fallbackValue: { additionalData: [] } },
  );
  if (!isMove) {
    selectedPosition.value = unit.position;
    selectedSlot.value = unit.slot || undefined;
  }
  // Consent holds for the one place that the user was asked about.
  for (const part of [selectedPosition.member("code"), selectedSlot])
    observe([part], () => setDialogValue(confirmationCode, undefined));

  return dialogView({
    id: "stock-check-vin-information",
    reads: [values.additionalDataResponse, whileMissing(globalValues.positionList)],
    header: {
      title: isMove ? "zib.dialog.adhocMove.title" : "zib.dialog.stockCheckVinInformation.title",
      contextMenu: bound([rights], (items) => {
        const actions = vinInfoContextMenu(items, unit);
        return actions.length > 0 && { title: displayVin(unit), actions };
      }),
    },
    content: bound(
      [
        values.additionalDataResponse,
        featureFlagModel("HOLDANDSTOCKCHECKADDITIONALVININFORMATION"),
      ],
      (answer, isWhole) => [
        textLabel({ id: "infoheader", text: "zib.vehicleInformation" }),
        ...vehicleBlock(unit, isWhole),
        ...storedDataControls(
          values,
          answer?.additionalData,
          unit.additionalData,
          answer?.displayOptions?.includes("TWOCOLUMNS"),
        ),
        textLabel({ id: "infoheader", text: "zib.positionInformation" }),
        ...placeFields(values, isMove),
      ],
    ),
    footer: actionBar({
      actions: [
        {
          id: "confirm",
          label: bound([confirmationCode], (code) =>
            code ? "zib.stock-check.confirm-blocked-position" : "zib.ConfirmPosition",
          ),
          primary: true,
          isEnabled: bound(
            [positionValidation, selectedPosition],
            (isValid, position) => isValid !== false && !!position?.code,
          ),
          action: callbackAction(() => confirmPlace(values, unit)),
        },
      ],
    }),
  });
}

function placeFields(
  { scannedPosition, selectedPosition, selectedSlot, positionValidation }: Values,
  isMove: boolean,
): Control[] {
  const label = isMove ? "zib.endPosition" : "zib.currentPosition";
  const without = (right: AccessRight) =>
    bound([roleAccessItemsModel()], (rights) => !hasAccessRight(rights, right));
  const readonly = without("ZIB.YMT.STOCKCHECK.POSITION_UPDATE");
  return [
    scanInput({
      id: "position-scan",
      label,
      data: scannedPosition,
      hidden: without("ZIB.YMT.STOCKCHECK.POSITION_SCAN_UPDATE"),
      action: callbackAction(() => {
        const { position, slot } = parseScannedPosition(
          scannedPosition.value,
          globalValues.positionList.value,
        );
        return [
          setDialogValue(selectedPosition, position),
          setDialogValue(selectedSlot, slot),
          !position && refuseScan("bxl.actionScan.unknownValue"),
        ];
      }),
    }),
    positionSelect({
      id: "position",
      label,
      sheetTitle: label,
      items: globalValues.positionList,
      data: selectedPosition,
      required: true,
      isValid: positionValidation,
      readonly,
    }),
    slotInput({
      id: "slot",
      label: isMove ? "zib.slot" : "zib.currentSlot",
      place: selectedPosition.member("code"),
      data: selectedSlot,
      readonly,
    }),
  ];
}

/** What is on the screen at the tap. When it is refused it stays there, and goes out again with the answer. */
function confirmPlace(values: Values, unit: HandlingUnit) {
  const { selectedPosition, selectedSlot, driver, confirmationCode } = values;
  const place = () => [selectedPosition.value?.code, selectedSlot.value].join("-");
  const confirmed = place();
  const { gps: gpsCoordinates } = gpsField(isGpsTracking().value);
  const change = {
    newPosition: selectedPosition.value?.code,
    newSlot: selectedSlot.value?.toString(),
    confirmationCode: confirmationCode.value,
    gpsCoordinates,
  };
  return changePosition({
    unit,
    change,
    driver,
    onSuccess: [
      returnToDialog({ dialogId: "stock-check-scan-vin-dialog" }),
      showToast({ message: "zib.positionConfirmedSuccessfully" }),
    ],
    onOccupied: (code, failure) => [
      place() === confirmed && setDialogValue(confirmationCode, code),
      reportFailure(failure),
    ],
    // Without an answer the same command has to go out again, consent included.
    onRefused: (failure) => [
      !failure.unreachable && setDialogValue(confirmationCode, undefined),
      reportFailure(failure),
    ],
  });
}
