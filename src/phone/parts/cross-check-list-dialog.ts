import {
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  outputField,
  panel,
  requestModel,
  row,
  text,
} from "#platform";
import { CrossCheckApi, type OpenCheck } from "#services/parts/cross-check-api.ts";

interface CrossCheckListValues {
  crossCheckListResponse?: { checks: OpenCheck[] };
}

/** The packages of a position that nobody has checked yet. */
export function CrossCheckListDialog(
  values: DialogValues<CrossCheckListValues>,
  { position }: { position: string },
): DialogView {
  values.crossCheckListResponse = requestModel(CrossCheckApi.getOpenChecks({ position }));
  return dialogView({
    id: "cross-check-list-dialog",
    header: { title: "zib.remaining-packages.title" },
    reads: [values.crossCheckListResponse],
    content: row({
      content: bound([values.crossCheckListResponse], (answer) => answer?.checks?.map(packageCard)),
    }),
  });
}

const packageCard = ({ barcode, partNumber, partDescription }: OpenCheck, index: number) =>
  panel({
    id: `item-card-${barcode}`,
    header: { title: text("zib.item-card.title", index + 1) },
    width: "18rem",
    flex: "1 1 18rem",
    content: [
      outputField({
        id: `card-item-movra-${barcode}`,
        label: "zib.cross-check-list-dialog.card.movra.label",
        value: barcode,
      }),
      outputField({
        id: `card-item-part-number-${barcode}`,
        label: "zib.cross-check-list-dialog.card.part-number.label",
        value: partNumber,
      }),
      outputField({
        id: `card-item-description-${barcode}`,
        label: "zib.cross-check-list-dialog.card.description.label",
        value: partDescription || "-",
      }),
    ],
  });
