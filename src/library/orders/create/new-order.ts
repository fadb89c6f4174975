// What a user tells about an order that he creates. Which of it a form asks for, and where it leads, is up to the form.
import {
  type Action,
  type Branch,
  bound,
  callbackAction,
  type DialogValues,
  type Failure,
  localStorageValue,
  modelOf,
  observe,
  requestModel,
  type Step,
  sendPhotosBeside,
  setDialogValue,
  showToast,
  type TakenPhoto,
  whileMissing,
} from "#platform";
import type { CodeAndName, Priority } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type {
  NewOrderAnswer,
  OrderContent,
  OrderCreateOption,
  TransportType,
} from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { type CreateOrderRequest, ResourceApi } from "#services/resources/resource-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { runCommand } from "../../commands.ts";
import type { CreatingValues } from "../../creating-button.ts";
import { displayNameOf } from "../../formatters.ts";

export interface NewOrderValues extends CreatingValues {
  positions?: Position[];
  transportTypes?: TransportType[];

  /** What stands in the field is sent, whether a unit was found for it or not. */
  vin?: string | null;
  /** Found by a scan, or given by the dialog before. */
  selectedHandlingUnit?: HandlingUnit | null;
  selectedStart?: Position | null;
  selectedEnd?: Position | null;
  selectedTransportType?: TransportType | null;
  /** In place of a unit: the office chooses a trailer of this type. */
  selectedTrailerType?: CodeAndName | null;
  quantity?: number | null;
  selectedPriority?: Priority | null;
  startTime?: string | null;
  endTime?: string | null;
  remark?: string | null;
  costcenter?: string | null;
  externalId?: string | null;
  contact?: string | null;
  phone?: string | null;
  email?: string | null;
  retour?: boolean | null;
  huOption?: OrderCreateOption | "" | null;
  orderContents?: OrderContent[];
  optionalPhotos?: TakenPhoto[];

  /** All fields of the form report to it: what a form or a right leaves out is never missing. */
  isComplete?: boolean;
}
export type NewOrder = DialogValues<NewOrderValues>;

/** Which transport types a form is for. */
export type KindOfWork = (type: TransportType) => boolean;
export const isMove: KindOfWork = ({ orderType }) => orderType === "MOVE";
export const isHandling: KindOfWork = (type) => !isMove(type);

export const transportTypesFor = (
  types: readonly TransportType[] | null | undefined,
  isMeant: KindOfWork = () => true,
) => types?.filter(isMeant);

/** Loads what there is to choose from. */
export function prepareNewOrder(values: NewOrder, isMeant?: KindOfWork) {
  values.positions = requestModel(MasterDataApi.getAllPositions({ useCase: "CREATEORDER" }));
  prepareTransportTypes(values, isMeant);
}
/** For the `reads` of the form. */
export const choicesOfNewOrder = ({ positions, transportTypes }: NewOrder) => [
  whileMissing(positions),
  whileMissing(transportTypes),
];
/** The only one is chosen by itself. */
export function prepareTransportTypes(values: NewOrder, isMeant?: KindOfWork) {
  values.transportTypes = requestModel(MasterDataApi.getTransportTypes({}));
  observe([values.transportTypes], (types) => {
    const [only, ...others] = transportTypesFor(types, isMeant) ?? [];
    return only && !others.length && setDialogValue(values.selectedTransportType, only);
  });
}

/** For the form with all fields: it begins as most orders are. */
export function prepareWorkOrder(values: NewOrder) {
  prepareNewOrder(values);
  values.quantity.value = 1;
  values.retour.value = false;
  values.orderContents.value = [];
  const information = requestModel(ResourceApi.getResourceInformation({}));
  followUnit(values, "selectedStart", information.member("lastPosition"));
}

/**
 * Each unit brings its place along, and takes it with it when the field names another one: then it is the place that the
 * form begins with, if there is one. A place that the user has chosen stays.
 */
export function followUnit(
  values: NewOrder,
  place: "selectedStart" | "selectedEnd",
  first = modelOf<Position | undefined>(undefined),
) {
  const { vin, selectedHandlingUnit: selected } = values;
  let brought: Position | undefined;
  observe(
    [selected, first],
    (unit, other) => {
      const { value: now } = values[place];
      const isChosen = !!now && now !== brought;
      brought = unit?.position ?? other;
      return [
        unit && setDialogValue(vin, unit.key),
        !isChosen && setDialogValue(values[place], brought),
      ];
    },
    { atStart: true },
  );
}

// ---- Sending it

/** Fields that a form does not show are empty, and are left out. */
export const orderCreateRequest = (values: NewOrder, selfAssign: boolean): CreateOrderRequest => {
  const { huOption } = values;
  const given = <T>(value: T | null | "") => value || undefined;
  return {
    handlingUnit: given(values.vin.value),
    start: values.selectedStart.value?.code,
    end: values.selectedEnd.value?.code,
    transportType: given(values.selectedTransportType.value),
    trailerType: values.selectedTrailerType.value?.code,
    quantity: given(values.quantity.value),
    priority: given(values.selectedPriority.value),
    earliestStart: given(values.startTime.value),
    latestEnd: given(values.endTime.value),
    remark: given(values.remark.value),
    costcenter: given(values.costcenter.value),
    externalId: given(values.externalId.value),
    contact: given(values.contact.value),
    phone: given(values.phone.value),
    email: given(values.email.value),
    retour: values.retour.value ?? undefined,
    orderCreateOptions: huOption.value ? [huOption.value] : undefined,
    contentInformation: values.orderContents.value,
    selfAssign,
  };
};

const createdOrderKey = (answer: NewOrderAnswer | null) =>
  answer?.result?.orderkey ?? answer?.orderkey;

/**
 * Creates the order. `leave` comes first: a form that stayed would create another one with the next press. The
 * photos follow, each by itself.
 */
export const createOrder = (
  values: NewOrder,
  {
    selfAssign,
    leave,
    onError,
    created = selfAssign
      ? "zib.create-order.self-assign.toast.success.message"
      : "zib.create-order.save.toast.success.message",
  }: {
    selfAssign: boolean;
    leave: (orderKey: string | undefined) => Action;
    onError?: Branch<[Failure]>;
    created?: string;
  },
): Step =>
  callbackAction(() => {
    const photos = values.optionalPhotos.value ?? [];
    const name = nameOfNew(values);
    return runCommand({
      request: ResourceApi.createOrder({
        orderCreateRequest: orderCreateRequest(values, selfAssign),
      }),
      onError,
      steps: (answer) => {
        const orderKey = createdOrderKey(answer);
        return [
          leave(orderKey),
          orderKey &&
            sendPhotosBeside(
              name,
              photos.map(({ data }) => orderPhoto(orderKey, data)),
            ),
          showToast({ message: created }),
        ];
      },
    });
  });

const orderPhoto = (key: string, content: string | undefined) =>
  TransportOrderApi.createDocumentationForOrder({
    key,
    documentation: { key: "", content, documentationType: "TRANSPORT", message: "" },
  });

/** What the user knows of an order that he has just created. */
const nameOfNew = ({ vin, selectedTransportType, selectedEnd }: NewOrder) =>
  [vin.value, selectedTransportType.value, selectedEnd.value]
    .map(displayNameOf)
    .filter(Boolean)
    .join(", ");

/** Without a resource nobody could carry out what he assigns to himself. */
export const canSelfAssign = () =>
  bound([localStorageValue<boolean>("needsResource")], (needsResource) => !!needsResource);
