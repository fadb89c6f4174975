// The documents that came with an order, and those that it still wants.
import {
  type Action,
  type Control,
  card,
  type DialogValues,
  type DialogView,
  dialogView,
  listItem,
  type Nothing,
  openDialog,
  openUrl,
  pdfDocumentCard,
  text,
  textLabel,
} from "#platform";
import type { DocumentationField, Order } from "#services/orders/orders.ts";

/** One opens with a tap, several are listed first. */
export function pdfDocuments({ documentationDetails }: Order): Control[] {
  const documents = (documentationDetails?.documents ?? [])
    .filter(({ documentationType }) => documentationType === "PDF")
    .flatMap(({ contents, content }) => contents ?? content ?? []);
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

/** What is to be documented, and pages to read. `open` says where a field is filled in; nothing leaves it out. */
export function documentationDetails(
  { documentationDetails: { documents = [], documentationsFields = [] } = {} }: Order,
  open: (field: DocumentationField) => Action | Nothing,
): Control[] {
  const rows = [
    ...documentationsFields.flatMap((field) => {
      const { documentationType: type, dataAvailable, mandatory } = field;
      const action = open(field);
      if (!action) return [];
      return listItem({
        id: `process-detail-documentation-${type}`,
        title: `zib.documentationField.${type}`,
        highlighted: dataAvailable || mandatory,
        highlightColor: dataAvailable ? "green" : "orange",
        action,
      });
    }),
    ...documents
      .filter(({ documentationType }) => documentationType === "URL")
      .map(({ key, message, content }) =>
        listItem({
          id: `process-detail-documentation-URL-${key}`,
          title: message,
          action: openUrl({ url: content }),
        }),
      ),
  ];
  return rows.length
    ? [
        textLabel({ id: "documentation-details-label", text: "zib.documentationDetails.label" }),
        ...rows,
      ]
    : [];
}
