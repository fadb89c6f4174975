// What the order details of both builds show alike.
import {
  bound,
  type Control,
  captionText,
  card,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  outputField,
  paragraph,
  pdfDocumentCard,
  row,
  text,
} from "#platform";
import type { DialogConfiguration } from "#services/basics.ts";
import type { Order } from "#services/orders/orders.ts";
import { splitIntoRows } from "../../lists.ts";
import { orderRow } from "../lists/order-rows.ts";
import { dueTimeInfo } from "../presentation.ts";

type Section = (order: Order) => Control | null | undefined | false;
/** The sections that apply to the order, in their order. */
export const orderDetailSections = (order: Order, ...sections: readonly Section[]): Control[] =>
  sections.flatMap((section) => section(order) || []);

/** After the given controls type, quantity and due time, as far as the order has them. */
export function addOrderDetailFields(order: Order, ...controls: readonly Control[]): Control[] {
  const fields: [id: string, label: string, value: string | number | undefined][] = [
    ["order-type", "zib.create-order.order-type.label", order.orderType?.name],
    ["quantity", "zib.quantity", (order.quantity ?? 0) > 1 ? order.quantity : undefined],
    ["due-time", "zib.targetTime", dueTimeInfo(order)],
  ];
  return [
    ...controls,
    ...fields.flatMap(([id, label, value]) => (value ? outputField({ id, label, value }) : [])),
  ];
}

export const hidesBadges = ({ orderDisplayOptions }: Order): boolean =>
  !!orderDisplayOptions?.includes("HIDEBADGES");

/** What the backend wants to be read about the transport, in so many columns. */
export function transportDetailRows({ transportDetails }: Order, columns: number): Control[] {
  const fields = (transportDetails?.displayFields ?? []).map(({ label, value }, index) =>
    column({
      paddedItems: false,
      content: [
        captionText({ id: `transportdetail-field-label${index + 1}`, text: label }),
        paragraph({ id: `transportdetail-field-value${index + 1}`, text: value }),
      ],
    }),
  );
  return splitIntoRows(fields, columns).map((content) => row({ scaleItems: true, content }));
}

// ---- Documents

const pdfsOf = (order: Order): string[] =>
  (order.documentationDetails?.documents ?? [])
    .filter(({ documentationType }) => documentationType === "PDF")
    .flatMap(({ contents, content }) => contents ?? content ?? []);

/** The order's documents: one opens with a tap, several are listed first. */
export function processDetailsContent(order: Order): Control[] {
  const documents = pdfsOf(order);
  if (!documents.length) return [];
  const title = "zib.processdetails.showPdfDetails.label";
  return [
    documents.length === 1
      ? pdfDocumentCard({ id: "order-pdf", description: title, data: documents[0] })
      : card({
          id: "order-pdf",
          title,
          subTitle: text("zib.pdfAvailable", documents.length),
          action: openDialog({ dialog: OrderPdfListDialog, parameter: { documents } }),
        }),
  ];
}
const OrderPdfListDialog = (
  _values: DialogValues<object>,
  { documents }: { documents: readonly string[] },
): DialogView =>
  dialogView({
    id: "order-pdf-list-dialog",
    header: { title: "zib.order-pdf-list.dialog.title" },
    content: documents.map((data, index) =>
      pdfDocumentCard({ data, description: text("zib.order-pdf-list.item.label", index + 1) }),
    ),
  });

// ---- Storage

export interface StorageValues {
  assignedOrders?: Order[];
  transportDetailResponse?: DialogConfiguration;
}
/** What is to be stored, with the details that the backend wants shown; it names none to show all. */
export const storageDialogContent = (values: DialogValues<StorageValues>) =>
  bound([values.assignedOrders, values.transportDetailResponse], (orders, configuration) => {
    const wanted = configuration?.dynamicControls ?? [];
    return (orders ?? []).flatMap((order) => [
      orderRow(order),
      ...(order.transportDetails?.displayFields ?? [])
        .filter(({ label }) => !wanted.length || wanted.includes(label))
        .map(({ label, value }) => outputField({ label, value })),
    ]);
  });
