import { formatDisplayName } from "#library/formatters.ts";
import { getSubOrderTypeTag, getTagBarRow } from "#library/orders/presentation.ts";
import { areLoadItemsChecked } from "#library/orders/sections/load-items.ts";
import {
  addOrderDetailFields,
  hidesBadges,
  orderDetailSections,
  processDetailsContent,
  transportDetailRows,
} from "#library/orders/sections/order-fields.ts";
import { getTabs, hasRouteMap, type RouteMapValues } from "#library/orders/sections/route-map.ts";
import { handlingUnitInfoCard } from "#library/orders/sections/unit-details.ts";
import { isMissing } from "#library/shell/missing-dialog.ts";
import {
  type Action,
  badge,
  bound,
  type Control,
  column,
  type DialogValues,
  formatDate,
  hasAccessRight,
  heading,
  type ListItemOptions,
  listItem,
  type Nothing,
  openDialog,
  openUrl,
  outputField,
  progressBar,
  qrCodeView,
  type RoleAccessItem,
  row,
  type TextSource,
  text,
  textArea,
  textLabel,
} from "#platform";
import type { CheckList } from "#services/orders/check-lists.ts";
import type { DocumentationField, Order, OrderDocument } from "#services/orders/orders.ts";
import type { LoadItemAnswer } from "#services/orders/transport-order-api.ts";
import type { OperationCount } from "#services/resources/resource-api.ts";
import type { Damage } from "#services/units/damages.ts";
import type { Hold } from "#services/units/handling-units.ts";
import {
  DamageListDialog,
  LoadItemListDialog,
  OrderBarcodeDialog,
  OrderCheckListConfirmDialog,
  OrderCheckListsDialog,
  OrderDocumentationSignatureDialog,
  OrderPhotoDialog,
  VinHoldsDialog,
} from "../../openers.ts";
import { OrderDamageDialog } from "../documents/order-damage-dialog.ts";
import { PhotoGalleryDialog } from "../documents/photo-gallery-dialog.ts";
import { wantedFuel } from "../finish-pages/refuel-input-dialog.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

type Rights = readonly RoleAccessItem[];

/** Read by the dialogs that open from here. */
type Values = DialogValues<
  Pick<
    OrderDetailValues,
    | "operationsResponse"
    | "loaditemInformation"
    | "orderDamages"
    | "assignedOrders"
    | keyof RouteMapValues
  >
>;
/** What is known about the order by now. */
export interface OrderDetailInput {
  order?: Order;
  roleAccessItems: Rights;
  handlingUnitDamages?: Damage[];
  holds?: Hold[];
  loaditemInformation?: LoadItemAnswer;
  orderDamages?: OrderDocument[];
  /** By the key of the order. */
  orderCheckLists?: Record<string, CheckList[]>;
  vinInformationView?: boolean;
  hidesTransportDetailHeader?: boolean;
}

/** Everything about an order, for every dialog that shows one. */
export function orderDetailContent(
  values: Values,
  input: OrderDetailInput,
): readonly (Control | Nothing)[] {
  const { order, roleAccessItems, vinInformationView, hidesTransportDetailHeader } = input;
  if (!order?.key) return [];
  const showsTags = !hasAccessRight(roleAccessItems, "ZIB.ORDER_DETAIL_NO_TAGROW");
  const content = [
    showsTags && getTagBarRow(order, !hidesBadges(order) && !vinInformationView),
    operationsProgress(values),
    ...orderDetailSections(
      order,
      vinInformationView || showsTags ? orderFieldsRow : subOrderBadgeRow,
      startEndNameRow,
      additionalInfoRow,
      remarkField,
    ),
    handlingUnitInfoCard(order, roleAccessItems),
    patientInfoBlock(order),
    transportDetailsBlock(order, hidesTransportDetailHeader),
    refuelingBlock(order),
    vehicleSwapBlock(order),
    ...processDetails(values, order, input),
    ...documentationDetails(values, order),
    order.qrCode &&
      qrCodeView({
        id: "order-qrcode",
        value: order.qrCode.data,
        hideText: !order.qrCode.withLabel,
        width: "SMALL",
      }),
  ];
  return hasRouteMap(order) ? [getTabs(content, values)] : content;
}

/** How far the resource has come with all that it has to do. */
export const operationsProgress = ({
  operationsResponse,
}: Pick<Values, "operationsResponse">): Control => {
  const countOfAll = (...names: readonly (keyof OperationCount)[]) =>
    bound([operationsResponse], (answer) =>
      sum((answer?.operations ?? []).flatMap((one) => names.map((name) => one[name]))),
    );
  return progressBar({
    id: "operations",
    label: "zib.progressOfOperation",
    value: countOfAll("finishedOrdersCount"),
    maximum: countOfAll("finishedOrdersCount", "openOrdersCount"),
    hidden: bound([operationsResponse], (answer) => !answer?.operations.length),
  });
};
const sum = (numbers: readonly (number | undefined)[]) =>
  numbers.reduce<number>((total, one) => total + (one ?? 0), 0);

// ---- The order's own fields

const fieldsRow = (...content: readonly (Control | Nothing)[]) =>
  content.some(Boolean) ? row({ scaleItems: true, content }) : undefined;
const fieldOf = (id: string, label: TextSource, value: TextSource) =>
  value !== undefined && value !== "" && outputField({ id, label, value });

export const orderFieldsRow = (order: Order) => fieldsRow(...addOrderDetailFields(order));
export const subOrderBadgeRow = (order: Order) =>
  fieldsRow(
    !hidesBadges(order) && badge({ ...getSubOrderTypeTag(order), label: "zib.subOrder" }),
    ...addOrderDetailFields(order),
  );
export const startEndNameRow = ({ startName, endName }: Order) =>
  fieldsRow(
    fieldOf("startname", "zib.startname", startName),
    fieldOf("endname", "zib.endname", endName),
  );
export const additionalInfoRow = ({ additionalDetail, finalEndPosition }: Order) =>
  fieldsRow(
    additionalDetail &&
      fieldOf("additional-information", additionalDetail.label, additionalDetail.value),
    finalEndPosition &&
      fieldOf("finalendposition", "zib.finalEndPosition", formatDisplayName(finalEndPosition)),
  );
export const remarkField = ({ remark }: Order) => fieldOf("remark", "zib.remark", remark);

export const patientInfoBlock = ({ patient }: Order) =>
  patient &&
  column({
    content: [
      heading({ id: "patient-info-label", text: "zib.patientInfo", style: "form-header" }),
      outputField({ id: "patient-name", label: "zib.patient.name", value: patient.name }),
      row({
        scaleItems: true,
        content: [
          outputField({
            id: "patient-dateofbirth",
            label: "zib.patient.dateOfBirth",
            value: formatDate(patient.dateOfBirth) || "...",
          }),
          outputField({
            id: "patient-visitnumber",
            label: "zib.patient.visitNumber",
            value: patient.visitNumber,
          }),
        ],
      }),
      row({
        scaleItems: true,
        content: [
          outputField({ id: "patient-ward", label: "zib.patient.ward", value: patient.ward }),
          outputField({ id: "patient-room", label: "zib.patient.room", value: patient.room }),
        ],
      }),
    ],
  });

export function transportDetailsBlock(order: Order, hidesHeader?: boolean): Control | undefined {
  const isTwoColumned = order.transportDetails?.displayOptions?.includes("TWOCOLUMNS");
  const rows = transportDetailRows(order, isTwoColumned ? 2 : 1);
  if (!rows.length) return undefined;
  return column({
    content: [
      !hidesHeader &&
        !hidesBadges(order) &&
        heading({
          id: "transportdetail-info-label",
          text: "zib.transportdetails",
          style: "form-header",
        }),
      ...rows,
    ],
  });
}

const refuelingBlock = ({ refuelingInstruction: instruction }: Order) =>
  instruction &&
  column({
    content: [
      outputField({
        id: "fuel-quantity",
        label: "zib.order.refuel-input-dialog.desired-quantity",
        value: wantedFuel(instruction),
      }),
      outputField({
        id: "fuel-type",
        label: "zib.order.refuel-input-dialog.fuel-type",
        value: instruction.suggestedFuelType?.name ?? "zib.detail-order.unknown-fuel-type",
      }),
    ],
  });

function vehicleSwapBlock({ vehicleSwapOrder }: Order): Control | undefined {
  if (!vehicleSwapOrder) return undefined;
  const { code, make, model, color, additionalDetail } = vehicleSwapOrder.handlingUnit ?? {};
  return column({
    content: textArea({
      id: "vehicle-swap-details",
      label: "zib.detail-order-dialog.vehicle-swap-detail-label",
      readonly: true,
      rows: 5,
      preset: [code, make, model, color, additionalDetail].filter(Boolean).join("\n"),
    }),
  });
}

// ---- What goes with the order

/** A row that leads to a dialog; none where that is missing. */
const leadsTo = (
  dialog: unknown,
  applies: unknown,
  options: () => ListItemOptions & { action: Action },
): Control | Nothing => !!applies && !isMissing(dialog) && listItem(options());

const under = (
  label: { id: string; text: string },
  items: readonly (Control | Nothing)[],
): readonly (Control | Nothing)[] => (items.some(Boolean) ? [textLabel(label), ...items] : []);

const countOf = <Item>(items: readonly Item[], test: (item: Item) => unknown) =>
  items.filter(test).length;

function processDetails(
  values: Values,
  order: Order,
  {
    roleAccessItems,
    handlingUnitDamages: damages,
    holds,
    loaditemInformation,
    orderDamages,
    orderCheckLists,
  }: OrderDetailInput,
) {
  const holdsRight = (right: string) => hasAccessRight(roleAccessItems, right);
  const { handlingUnit: unit, key: orderKey, nr } = order;
  const documents = order.documentationDetails?.documents ?? [];
  const photoCount = sum(
    documents
      .filter(({ documentationType }) => documentationType !== "PDF")
      .map(({ contents }) => contents?.length),
  );
  const checkLists = orderCheckLists?.[orderKey] ?? [];
  const damageCount = orderDamages?.length ?? 0;

  return under({ id: "process-details-label", text: "zib.processDetails" }, [
    leadsTo(
      DamageListDialog,
      holdsRight("ZIB.DAMAGEINSPECTOR") &&
        damages &&
        (unit?.type === "VEHICLE" || unit?.type === "GENERAL_CARGO"),
      () => ({
        id: "process-detail-damages",
        title: "zib.damages",
        subTitle: text(
          "zib.UnreleasedReleasedDamages",
          countOf(damages!, ({ released }) => !released),
          countOf(damages!, ({ released }) => released),
        ),
        action: openDialog({
          dialog: DamageListDialog,
          parameter: { vin: unit!, useCase: "ORDERHANDLING", orderKey },
        }),
      }),
    ),
    leadsTo(VinHoldsDialog, holds && holdsRight("ZIB.HOLDINSPECTOR"), () => ({
      id: "process-details-holds",
      title: "zib.holds",
      subTitle: text(
        "zib.detail-order-dialog.process-details.released-unreleased-holds.subtitle",
        countOf(holds!, ({ released }) => !released),
        countOf(holds!, ({ released }) => released),
      ),
      action: openDialog({ dialog: VinHoldsDialog, parameter: { handlingUnit: unit } }),
    })),
    leadsTo(PhotoGalleryDialog, photoCount, () => ({
      id: "process-detail-pictures",
      title: "zib.photoGalery",
      subTitle: text(
        photoCount > 1 ? "zib.photoAvailable.plural" : "zib.photoAvailable",
        photoCount,
      ),
      action: openDialog({
        dialog: PhotoGalleryDialog,
        transition: "modal",
        parameter: { documents, orderNr: nr },
      }),
    })),
    ...processDetailsContent(order),
    leadsTo(
      checkLists.length > 1 ? OrderCheckListsDialog : OrderCheckListConfirmDialog,
      checkLists.length,
      () => ({
        id: "process-detail-order-check-lists",
        title: "zib.detail-order.process-detail.order-check-lists.title",
        subTitle: text(
          "zib.OpenClosedChecklists",
          countOf(checkLists, ({ checkListState }) => checkListState === "OPEN"),
          countOf(checkLists, ({ checkListState }) =>
            ["PASSED", "FAILED"].includes(checkListState),
          ),
        ),
        action: openOrderCheckLists(checkLists, order),
      }),
    ),
    leadsTo(OrderDamageDialog, order.allowReportDamages, () => ({
      id: "process-detail-order-damages",
      title: text(
        damageCount === 1
          ? "zib.process-detail.order-damages.title"
          : "zib.process-detail.order-damages.plural.title",
        damageCount,
      ),
      action: openDialog({
        dialog: OrderDamageDialog,
        parameter: { orderKey, orderDamages: values.orderDamages },
      }),
    })),
    leadsTo(
      LoadItemListDialog,
      holdsRight("ZIB.ORDER_LOADITEMS") &&
        order.hasLoaditemInformation &&
        loaditemInformation?.loaditems,
      () => ({
        id: "process-detail-loaditems",
        title: "zib.process-detail.loaditems.title",
        subTitle: text(
          "zib.process-detail.loaditems.subtitle",
          countOf(loaditemInformation!.loaditems, ({ ident }) => ident),
          areLoadItemsChecked(loaditemInformation)
            ? "zib.loaditemStatus.check_ok"
            : "zib.loaditemStatus.unchecked",
        ),
        highlighted: true,
        highlightColor: areLoadItemsChecked(loaditemInformation) ? "green" : "red",
        action: openDialog({
          dialog: LoadItemListDialog,
          parameter: { orderKey, loaditemInformations: values.loaditemInformation },
        }),
      }),
    ),
  ]);
}

/** One list opens at once. Under its `nr` the order's lists are saved, under its `key` they are kept. */
function openOrderCheckLists(checkLists: readonly CheckList[], { nr: orderKey, key }: Order) {
  const [checkList, ...others] = checkLists;
  return others.length
    ? openDialog({ dialog: OrderCheckListsDialog, parameter: { orderKey, key, checkLists } })
    : openDialog({ dialog: OrderCheckListConfirmDialog, parameter: { orderKey, key, checkList } });
}

// ---- Documentation

const documentationDialogs = {
  SIGNATUR: OrderDocumentationSignatureDialog,
  PHOTO: OrderPhotoDialog,
  TEXT: OrderBarcodeDialog,
};
const dialogFor = ({ documentationType }: DocumentationField) =>
  documentationDialogs[documentationType as keyof typeof documentationDialogs];

function documentationDetails(values: Values, order: Order) {
  const { documents = [], documentationsFields = [] } = order.documentationDetails ?? {};
  const pages = documents.filter(({ documentationType }) => documentationType === "URL");
  return under({ id: "documentation-details-label", text: "zib.documentationDetails.label" }, [
    ...documentationsFields.map((field) => {
      const { documentationType: type, dataAvailable, mandatory } = field;
      const dialog = dialogFor(field);
      return leadsTo(dialog, dialog, () => ({
        id: `process-detail-documentation-${type}`,
        title: `zib.documentationField.${type}`,
        highlighted: dataAvailable || mandatory,
        highlightColor: dataAvailable ? "green" : "orange",
        action: openDialog({
          dialog,
          transition: "modal",
          parameter: {
            order,
            assignedOrders: values.assignedOrders,
            ...(type === "SIGNATUR" ? { additionalInput: true } : {}),
          },
        }),
      }));
    }),
    ...pages.map(({ key, message, content }) =>
      listItem({
        id: `process-detail-documentation-URL-${key}`,
        title: message,
        action: openUrl({ url: content }),
      }),
    ),
  ]);
}
