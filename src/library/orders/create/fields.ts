// The fields of a new order. What a user has no right to is left out, so that a form lays out only what it shows.
import {
  bound,
  type Control,
  checkbox,
  type DataModel,
  dateTimeInput,
  hasAccessRight,
  type Nothing,
  navigationTile,
  noAction,
  numberInput,
  openDialog,
  photoCapture,
  type RoleAccessItem,
  type Source,
  scanInput,
  segmentedButtons,
  select,
  textInput,
  textLabel,
} from "#platform";
import { Priority } from "#services/basics.ts";
import { OrderCreateOption } from "#services/orders/orders.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { catalogueSelect, positionSelect } from "../../selects.ts";
import { ownUnitScan, scanHandlingUnitAction } from "../../yard/unit-scan.ts";
import { OrderContentEditDialog } from "../contents/order-content-edit-dialog.ts";
import { type KindOfWork, type NewOrder, transportTypesFor } from "./new-order.ts";

type Rights = RoleAccessItem[];
/**
 * Without the right, the `&&` chains below yield false in place of a control, so whoever lists
 * these fields has to accept that as an entry.
 */
type Field = (values: NewOrder, rights: Rights) => Control | Nothing;

/** Shown with the right or its ".MANDATORY" form, and required with the second. */
function granted(
  rights: Rights,
  right: `ZIB.CREATE_ORDER.${"CONTACT" | "CONTENT" | "EXTERNALID" | "PHONE"}`,
  build: (required: boolean) => Control,
): Control | Nothing {
  const required = hasAccessRight(rights, `${right}.MANDATORY`);
  // With only `ZIB.CREATE_ORDER.PHONE` the phone field is built with false and may stay empty;
  // with `ZIB.CREATE_ORDER.PHONE.MANDATORY`, alone or beside the other, it is built with true.
  // With neither, `build` is not called and the result is false.
  return (required || hasAccessRight(rights, right)) && build(required);
}

// ---- What is moved

const namesUnit = (rights: Rights) =>
  !hasAccessRight(rights, "ZIB.CREATE_ORDER.NO_HU_SCAN") ||
  hasAccessRight(rights, "ZIB.CREATE_ORDER.SCANVIN");

/** Takes any code, as it was scanned or typed: a unit that it names only tells where the order begins. */
export const vinField: Field = ({ vin, selectedHandlingUnit }, rights) =>
  namesUnit(rights) &&
  scanInput({
    id: "vin",
    label: "zib.vin",
    data: vin,
    keepScannedValue: true,
    found: [selectedHandlingUnit],
    action: ownUnitScan({
      scanned: vin,
      search: (search) => HandlingUnitApi.searchHandlingUnitsCreateOrder({ search }),
      selected: selectedHandlingUnit,
      // A code that names no unit is no mistake here, and neither a failed search nor an error
      // holds the user up: `orderCreateRequest` sends what stands in `vin` whether
      // `selectedHandlingUnit` is set or not.
      onMissing: () => noAction,
      onFailed: () => noAction,
      onError: () => noAction,
    }),
  });

/** Looks for the vehicle, so that the order can begin where it stands. */
export const vehicleScanField: Field = (values, rights) => {
  // The model behind `vin` gets the name under which `scanHandlingUnitAction` takes it. `vinField`
  // uses the same model and the same id, so the two are alternatives: in one form they would share
  // both.
  const { vin: scannedHandlingUnit, selectedHandlingUnit } = values;
  // `namesUnit` hides the field only from a user who has `NO_HU_SCAN` without `SCANVIN`; with
  // neither right, or with both, it is shown.
  return (
    namesUnit(rights) &&
    scanInput({
      id: "vin",
      label: "zib.create-order.scan-vehicle.label",
      instruction: "zib.create-order.scan-vehicle.description",
      data: scannedHandlingUnit,
      keepScannedValue: true,
      found: [selectedHandlingUnit],
      action: scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsCreateOrder, {
        scannedHandlingUnit,
        selectedHandlingUnit,
      }),
    })
  );
};

// ---- Where, how and when

/** What comes with a unit, a resource or an order may not be offered for new ones. It counts, so it has to be seen. */
const offeredWith = <Item extends { code: string }>(
  items: Source<readonly Item[] | undefined>,
  chosen: DataModel<Item | null | undefined>,
) =>
  bound([items, chosen], (all, one) =>
    all && one && !all.some(({ code }) => code === one.code) ? [...all, one] : all,
  );

/**
 * The chosen place is matched by its code: with A and B loaded and C brought along by a unit
 * through `followUnit`, the select offers A, B and C, while a chosen B adds nothing. Until the
 * positions have come the list stays undefined, even if a place is chosen.
 */
export const startField = (
  { positions, selectedStart, isComplete }: NewOrder,
  required: boolean,
): Control =>
  positionSelect({
    id: "start-position",
    label: "zib.startPosition",
    items: offeredWith(positions, selectedStart),
    data: selectedStart,
    required,
    isValid: isComplete,
  });
export const endField = (
  { positions, selectedEnd, isComplete }: NewOrder,
  label = "zib.endPosition",
): Control =>
  positionSelect({
    id: "end-position",
    label,
    items: offeredWith(positions, selectedEnd),
    data: selectedEnd,
    required: true,
    isValid: isComplete,
  });
/**
 * The types are narrowed first and the chosen one is added afterwards. The other way round,
 * `isMeant` would drop a chosen type of another kind, and the select would hold a value that it
 * does not list. With `isMove`, a chosen handling type still stands at the end.
 */
export const transportTypeField = (
  { transportTypes, selectedTransportType, isComplete }: NewOrder,
  label = "zib.transportType",
  isMeant?: KindOfWork,
): Control =>
  catalogueSelect({
    id: "transport-type",
    label,
    items: offeredWith(
      bound([transportTypes], (types) => transportTypesFor(types, isMeant)),
      selectedTransportType,
    ),
    data: selectedTransportType,
    required: true,
    isValid: isComplete,
  });
/**
 * Whole numbers from 1 up. A 0 would not be sent as 0: `orderCreateRequest` treats it like an
 * empty field and leaves the quantity out.
 */
export const quantityField = ({ quantity, isComplete }: NewOrder): Control =>
  numberInput({
    id: "quantity",
    label: "zib.quantity",
    data: quantity,
    min: 1,
    decimals: 0,
    required: true,
    isValid: isComplete,
  });
/** Whoever has a priority can change it, but not lose it. */
export const priorityField = ({ selectedPriority }: NewOrder, required = false): Control =>
  select<Priority>({
    id: "priority",
    label: "zib.priority",
    items: Object.values(Priority),
    // The value itself ends the text key, and the list is read from the enum, so a priority added
    // to `Priority` is offered at once and needs a text of that key.
    title: (priority) => `zib.priority.${priority}`,
    data: selectedPriority,
    required,
  });
export const startTimeField = ({ startTime }: NewOrder): Control =>
  dateTimeInput({ id: "start-time", label: "zib.create-order.startTime.label", data: startTime });
/**
 * Sent as `latestEnd`, as the start time is sent as `earliestStart`. Neither reports to
 * `isComplete`, and an empty one is left out of the request.
 */
export const endTimeField = ({ endTime }: NewOrder): Control =>
  dateTimeInput({ id: "end-time", label: "zib.create-order.endTime.label", data: endTime });

// ---- What else there is to say

export const remarkField = ({ remark }: NewOrder): Control =>
  textInput({ id: "remark", label: "zib.remark", data: remark });
export const costcenterField = ({ costcenter }: NewOrder): Control =>
  textInput({ id: "costcenter", label: "zib.costcenter", data: costcenter });
/**
 * An unticked box is an answer too: the request carries false, and only null or undefined is left
 * out, unlike the text fields, where an empty value is dropped.
 */
export const retourField = ({ retour }: NewOrder): Control =>
  checkbox({ id: "retour", label: "zib.create-order.retour.label", data: retour });

export const externalIdField: Field = ({ externalId, isComplete }, rights) =>
  granted(rights, "ZIB.CREATE_ORDER.EXTERNALID", (required) =>
    scanInput({
      id: "externalid",
      label: "zib.create-order.externalId.label",
      data: externalId,
      keepScannedValue: true,
      required,
      isValid: isComplete,
    }),
  );
export const contactField: Field = ({ contact, isComplete }, rights) =>
  granted(rights, "ZIB.CREATE_ORDER.CONTACT", (required) =>
    textInput({
      id: "contact",
      label: "zib.create-order.contact.label",
      data: contact,
      required,
      isValid: isComplete,
    }),
  );
export const phoneField: Field = ({ phone, isComplete }, rights) =>
  granted(rights, "ZIB.CREATE_ORDER.PHONE", (required) =>
    textInput({
      id: "phone",
      type: "phone",
      label: "zib.create-order.phone.label",
      data: phone,
      required,
      isValid: isComplete,
    }),
  );
/**
 * One right decides, and no mandatory form of it is asked for, so `granted` is not used and the
 * field does not report to `isComplete`.
 */
export const emailField: Field = ({ email }, rights) =>
  hasAccessRight(rights, "ZIB.CREATE_ORDER_SHOW_EMAIL") &&
  textInput({ id: "email", label: "zib.email", data: email });

/**
 * Label and capture come together or not at all, so no heading is left without its control. The
 * photos are no part of the order request: `createOrder` sends them after the answer, since each
 * needs the key of the new order.
 */
export const photoFields = ({ optionalPhotos }: NewOrder, rights: Rights): Control[] =>
  hasAccessRight(rights, "ZIB.CREATE_ORDER.PHOTO")
    ? [
        textLabel({ id: "create-order-photo-label", text: "zib.photosOfOrder" }),
        photoCapture({
          id: "create-order-pictures",
          allowsOptional: true,
          optionalData: optionalPhotos,
        }),
      ]
    : [];

/** Leads to the list of contents. */
export const contentFields = (
  { orderContents, isComplete, unanswered }: NewOrder,
  rights: Rights,
): Control[] =>
  [
    granted(rights, "ZIB.CREATE_ORDER.CONTENT", (required) =>
      navigationTile({
        id: "content-orderdetail-item",
        label: "zib.content-orderdetail.dialog.content.title",
        title: "zib.content-orderdetail.dialog.content.title",
        quantity: bound([orderContents], (contents) => contents?.length ?? 0),
        state: "UNREAD",
        data: orderContents,
        required,
        isValid: isComplete,
        isEnabled: bound([unanswered], (sent) => !sent),
        action: openDialog({ dialog: OrderContentEditDialog, parameter: { orderContents } }),
      }),
    ),
  ].flatMap((tile) =>
    tile
      ? [
          textLabel({
            id: "content-orderdetail-header",
            text: "zib.content-orderdetail.dialog.content.header",
          }),
          tile,
        ]
      : [],
  );

/**
 * Pairs of value and text key, in the order of the buttons. The value is also the button's id, so
 * no two rows may share one.
 */
const targets: [OrderCreateOption | "", string][] = [
  ["", "zib.create-order.hu-option.none"],
  [OrderCreateOption.HUAUTOMATICTARGET, "zib.create-order.hu-option.automatic-target"],
  [OrderCreateOption.HUONTARGET, "zib.create-order.hu-option.on-target"],
  [OrderCreateOption.HUMIXEDTARGET, "zib.create-order.hu-option.mixed-target"],
];
/** What becomes of the unit where it is brought. */
export const targetFields = ({ huOption }: NewOrder, rights: Rights): Control[] =>
  hasAccessRight(rights, "ZIB.CREATE_ORDER.SHOW_HU_OPTIONS")
    ? [
        textLabel({
          id: "create-order-hu-option-header",
          text: "zib.create-order.hu-option.header",
        }),
        segmentedButtons<OrderCreateOption | "">({
          id: "create-order-hu-option-selection",
          data: huOption,
          buttons: targets.map(([value, title]) => ({ id: value, value, title })),
        }),
      ]
    : [];
