// One command takes a vehicle over; what belongs to it follows.
import {
  type Action,
  actionBar,
  actionSequence,
  type ButtonOptions,
  beside,
  bound,
  type Control,
  callbackAction,
  commandSeries,
  conditionalAction,
  connectionTypeModel,
  type DataModel,
  type Dialog,
  featureFlagModel,
  globalValues,
  hasAccessRight,
  localStorageValue,
  openDialog,
  roleAccessItemsModel,
  runRequest,
  type Step,
} from "#platform";
import type { UseCase } from "#services/basics.ts";
import type { Location } from "#services/master-data/positions.ts";
import { DamageUseCase, ResourceApi } from "#services/resources/resource-api.ts";
import type { Damage } from "#services/units/damages.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type {
  HandlingUnitActionType,
  ReceiveHandlingUnitAnswer,
} from "#services/units/unit-requests.ts";
import { collectFields } from "../additional-data.ts";
import { creatingButton } from "../creating-button.ts";
import { attachPhotos } from "../damages/damage-photos.ts";
import { printLabelsAction, tellPrintFailure } from "../printing.ts";
import { isYzfSystem } from "../session/session-values.ts";
import { gpsField, isGpsTracking } from "../yard/gps.ts";
import { flags, mayBeReceived, type ReceiveForm, type ReceivePages } from "./receive-form.ts";

/** Where else the buttons lead to. */
export interface ReceiveBarPages extends ReceivePages {
  addDamage: Dialog<{
    vin: HandlingUnit;
    damages: DataModel<Damage[] | undefined>;
    useCase: UseCase;
  }>;
  damageList: Dialog<{
    vin: HandlingUnit;
    useCase: UseCase;
    hideBackButtonAndMainMenu: boolean;
    postReceiveActions: readonly Action[];
  }>;
  furtherData: Dialog<{ vin: HandlingUnit; postReceiveActions: readonly Action[] }>;
}

// ---- The command

/** What is empty is left out, and so is what the form does not ask for. */
function receiveRequest(values: ReceiveForm, { key }: HandlingUnit) {
  const given = <T>(value: T | null | "") => value || undefined;
  const definitions = globalValues.huAdditionalInformation.value;
  const { length, width, height, weight } = values;
  const size = ({ value }: DataModel<number | null | undefined>) => value ?? undefined;
  return HandlingUnitApi.receiveHandlingUnit({
    key,
    request: {
      make: values.selectedMake.value?.key,
      model: values.selectedModel.value?.key,
      color: given(values.color.value),
      position: values.selectedPosition.value?.code,
      slot: values.slot.value ? String(values.slot.value) : undefined,
      emails: values.emails.value ? values.emails.value.split(";") : undefined,
      signature: given(values.signature.value),
      vehicleStates: values.selectedVehicleStates.value ?? [],
      trainInfo: values.trainInfo.value,
      location: localStorageValue<Location>("userLocation").value?.key,
      gpsCoordinates: gpsField(isGpsTracking().value).gps,
      dimensions: flags.showsDimensions().value
        ? {
            length: size(length),
            width: size(width),
            height: size(height),
            weight: size(weight),
          }
        : undefined,
      additionalData: definitions?.length ? collectFields(values, definitions) : undefined,
    },
  });
}

/** Who receives a vehicle has carried out its order. */
const performOrder = (unit: HandlingUnit) => (received: ReceiveHandlingUnitAnswer | null) =>
  ResourceApi.performOrderByType({
    request: {
      orderType: DamageUseCase.ADVANCED_RECEIVE,
      handlingUnitKey: received?.handlingUnit?.key ?? unit.key,
    },
  });

const mayAddPhotos = () =>
  hasAccessRight(roleAccessItemsModel().value, "ZIB.YMT.ADVANCED_RECEIVE.PHOTOS");

/** A label that does not come holds nobody up: the vehicle is received, and a second time would not help. */
const printLabel = (unit: HandlingUnit): Step =>
  callbackAction(
    () =>
      featureFlagModel("LABELPRINTINGADVANCEDRECEIVE").value &&
      runRequest({
        request: HandlingUnitApi.getPrintingValuesByHandlingUnitForAdvancedReceive({
          handlingUnitKey: unit.key,
        }),
        onSuccess: (answer) =>
          printLabelsAction({
            useCase: "ADVANCEDRECEIVE",
            values: answer?.printingValues,
            selectedHandlingUnit: unit,
          }),
        onError: tellPrintFailure,
      }),
  );

/**
 * Receives the vehicle that is selected. When something fails on the way, the next press goes on from there. Until the
 * end the form is locked: what follows may empty it.
 */
const receive = (values: ReceiveForm, next: (unit: HandlingUnit) => Action): Step =>
  callbackAction(() => {
    const unit = values.selectedHandlingUnit.value;
    if (!unit) return;
    const hasOrder = !isYzfSystem(connectionTypeModel().value);
    return actionSequence(
      [
        commandSeries([receiveRequest(values, unit), ...(hasOrder ? [performOrder(unit)] : [])]),
        mayAddPhotos() && attachPhotos(values, unit, "ADVANCEDRECEIVE"),
        beside(printLabel(unit)),
        next(unit),
      ],
      { blocking: true },
    );
  });

// ---- The buttons

interface ReceivingButton extends Pick<ButtonOptions, "label" | "primary"> {
  id: string;
  /** What follows once the vehicle is received. */
  next: (unit: HandlingUnit) => Action;
}
/** Sent again with other entries, the order would be done twice. */
const receivingButton = (values: ReceiveForm, { next, ...button }: ReceivingButton) =>
  creatingButton(values, {
    ...button,
    isEnabled: mayBeReceived(values),
    recorded: "zib.advanced-receive.successfully-received.toast",
    create: receive(values, next),
  });

/** `postReceiveActions` follow when the vehicle is received, with all that the user adds then. */
export const receiveActionBar = (
  values: ReceiveForm,
  pages: ReceiveBarPages,
  ...postReceiveActions: Action[]
): Control =>
  actionBar({
    id: "action-bar",
    actions: bound([globalValues.huActions, flags.showsDamages()], (actions, showsDamages) => [
      moreData(values, pages, actions ?? [], showsDamages, postReceiveActions),
      receivingButton(values, {
        id: "receive-handling-unit",
        label: "zib.advanced-receive-cargo.receive-cargo.button",
        primary: true,
        next: () => postReceiveActions,
      }),
    ]),
  });

/** Damages and holds are told of a vehicle that is received; only beside the list of damages they come before. */
function moreData(
  values: ReceiveForm,
  { addDamage, damageList, furtherData }: ReceiveBarPages,
  actions: readonly HandlingUnitActionType[],
  showsDamages: boolean,
  postReceiveActions: Action[],
): ButtonOptions | undefined {
  const useCase = "RECEIVEHANDLINGUNIT";
  const label = "zib.advanced-receive-cargo.more-data-input.button";
  if (actions.length > 1)
    return receivingButton(values, {
      id: "further-data-input",
      label,
      next: (vin) => openDialog({ dialog: furtherData, parameter: { vin, postReceiveActions } }),
    });
  if (actions[0] !== "DAMAGE") return;
  const { selectedHandlingUnit, damages } = values;
  return showsDamages
    ? {
        id: "add-damage",
        label: "zib.addDamage",
        isEnabled: mayBeReceived(values),
        action: conditionalAction(
          [selectedHandlingUnit],
          (vin) => vin && openDialog({ dialog: addDamage, parameter: { vin, damages, useCase } }),
        ),
      }
    : receivingButton(values, {
        id: "enter-damage",
        label,
        next: (vin) =>
          openDialog({
            dialog: damageList,
            parameter: { vin, useCase, hideBackButtonAndMainMenu: true, postReceiveActions },
          }),
      });
}
