// Trailers are moved by orders, and empty ones are sent for.
import {
  actionBar,
  bound,
  type Dialog,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  openStartDialog,
  requestModel,
  roleAccessItemsModel,
  textInput,
  whileMissing,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { creatingButton } from "../creating-button.ts";
import {
  contactField,
  contentFields,
  costcenterField,
  endField,
  endTimeField,
  phoneField,
  priorityField,
  remarkField,
  retourField,
  startField,
  startTimeField,
} from "../orders/create/fields.ts";
import { canSelfAssign, createOrder, type NewOrder } from "../orders/create/new-order.ts";
import { catalogueSelect } from "../selects.ts";
import { pickTrailerDialog } from "./trailer-list.ts";

/**
 * Builds the dialogs that end in a new trailer order: one moves a trailer picked from a list, the
 * other asks for an empty trailer of some type. Picking a trailer opens the move dialog with that
 * trailer as its parameter. Both order dialogs work on one NewOrder: they load its choices, the
 * shared fields edit it, and createOrder gets the same object. Afterwards the user lands on the
 * start dialog, or on the new order if he assigned it to himself.
 */
export type TrailerMoveDialog = Dialog<{ trailer: HandlingUnit }>;

/**
 * The move dialog is handed in, so this list does not depend on how createTrailerMoveDialog was
 * set up, or with which order dialog.
 */
export const createTrailerMoveListDialog = (moveDialog: TrailerMoveDialog) =>
  pickTrailerDialog({
    id: "create-trailer-move-list-dialog",
    title: "zib.createTrailerMove",
    // Passed as a function, which pickTrailerDialog calls when its dialog is built, so the
    // trailers are not asked for when this module loads.
    request: () => HandlingUnitApi.getHandlingUnitsByUnitType({ handlingUnitType: "TRAILER" }),
    // The parameter arrives as the second argument of the move dialog, which presets the order
    // from it.
    pick: (trailer) =>
      openDialog({ dialog: moveDialog, transition: "forward", parameter: { trailer } }),
  });

/** The move begins where the trailer stands. Who takes it himself goes on with its order. */
export const createTrailerMoveDialog =
  (orderDialog: Dialog<{ orderKey?: string }>): TrailerMoveDialog =>
  (values: NewOrder, { trailer }) => {
    // The view reads this through whileMissing, so it must be set before dialogView is called.
    values.positions = requestModel(MasterDataApi.getAllPositions({}));
    // The order carries the trailer's key as its vin. The field that shows it is readonly, so
    // another trailer can only be chosen by going back to the list.
    values.vin.value = trailer.key;
    // Only a preset, as startField works on the same values. A trailer may have no position, which
    // matchesTrailerFilter allows for too; the start is then empty.
    values.selectedStart.value = trailer.position;
    // Retour and contents begin as false and an empty list, whatever the values held before;
    // retourField and contentFields can change them afterwards.
    values.retour.value = false;
    values.orderContents.value = [];
    // The fields are bound to the role's rights and built again when these change, since phone,
    // contact and content fields depend on them. Both buttons create from the same values and wait
    // for the same isComplete. They differ in selfAssign, in the message and in where they lead,
    // and the first is hidden unless canSelfAssign holds.
    return dialogView({
      id: "create-trailer-move-dialog",
      header: { title: "zib.createTrailerMove" },
      reads: [whileMissing(values.positions)],
      readonly: values.unanswered,
      content: bound([roleAccessItemsModel()], (rights) => [
        textInput({
          id: "handlingunit",
          label: "zib.handlingunit",
          data: values.vin,
          readonly: true,
        }),
        startField(values, false),
        endField(values),
        priorityField(values),
        startTimeField(values),
        endTimeField(values),
        remarkField(values),
        costcenterField(values),
        phoneField(values, rights),
        contactField(values, rights),
        ...contentFields(values, rights),
        retourField(values),
      ]),
      footer: actionBar({
        id: "create-trailer-move-action-bar",
        actions: [
          creatingButton(values, {
            id: "create-order-self-assign",
            label: "zib.selfAssign",
            hidden: bound([canSelfAssign()], (can) => !can),
            isEnabled: values.isComplete,
            create: createOrder(values, {
              selfAssign: true,
              // The key of the created order is passed on, so the order dialog opens on just this
              // order, as the new root.
              leave: (orderKey) =>
                openDialog({
                  dialog: orderDialog,
                  transition: "root",
                  parameter: { orderKey },
                }),
              created: "zib.orderCreatedAndAssignedToMe",
            }),
          }),
          creatingButton(values, {
            id: "create-order",
            label: "zib.createOrder",
            primary: true,
            isEnabled: values.isComplete,
            create: createOrder(values, {
              selfAssign: false,
              // Ignores the order key: who does not take the move himself has no order to go on
              // with.
              leave: () => openStartDialog(),
              created: "zib.orderCreated",
            }),
          }),
        ],
      }),
    });
  };

/** Which trailer comes is up to the office. */
export function RequestEmptyTrailerDialog(
  values: NewOrder & DialogValues<{ trailerTypes?: CodeAndName[] }>,
): DialogView {
  // Both catalogues are requested before the view is built, as reads waits for each through
  // whileMissing and the type select takes its items from trailerTypes.
  values.positions = requestModel(MasterDataApi.getAllPositions({}));
  values.trailerTypes = requestModel(MasterDataApi.getTrailerTypes({}));
  // Neither start nor vin is preset or shown here: the user names a type, a destination and a
  // time. The type select and the create button share values.isComplete.
  return dialogView({
    id: "request-empty-trailer-dialog",
    header: { title: "zib.dialog.requestEmptyTrailer.title" },
    reads: [whileMissing(values.positions), whileMissing(values.trailerTypes)],
    readonly: values.unanswered,
    content: bound([roleAccessItemsModel()], (rights) => [
      catalogueSelect<CodeAndName>({
        id: "trailer-type",
        label: "zib.trailerType",
        items: values.trailerTypes,
        description: "code",
        data: values.selectedTrailerType,
        required: true,
        isValid: values.isComplete,
      }),
      endField(values),
      endTimeField(values),
      remarkField(values),
      costcenterField(values),
      phoneField(values, rights),
      contactField(values, rights),
      priorityField(values),
    ]),
    footer: actionBar({
      id: "request-empty-trailer-action-bar",
      actions: [
        creatingButton(values, {
          id: "create-order",
          label: "zib.createOrder",
          primary: true,
          isEnabled: values.isComplete,
          create: createOrder(values, {
            selfAssign: false,
            // Back to the start, as this order is never assigned to the user here.
            leave: () => openStartDialog(),
            created: "zib.trailerRequested",
          }),
        }),
      ],
    }),
  });
}
