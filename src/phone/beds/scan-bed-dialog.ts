/*
 * Asks for a bed by scan or typed code and looks it up in the backend. When the answer holds a bed
 * with a type, the dialog given as parameter opens with that answer. Otherwise an error is shown
 * and the field is emptied, so the next bed can be scanned at once.
 */
import {
  bound,
  column,
  type Dialog,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  hasAccessRight,
  openDialog,
  roleAccessItemsModel,
  runRequest,
  setDialogValue,
  showToast,
  typedScanInput,
} from "#platform";
import { BedApi } from "#services/bed-api.ts";
import type { BedParameters } from "./bed-controls.ts";

export interface ScanBedParameters {
  title: string;
  /** The report that follows for the bed. */
  nextDialog: Dialog<BedParameters>;
}

/** Which bed? Nobody reports anything about one that the backend does not know. */
export function ScanBedDialog(
  { bedId, bedIdScanned }: DialogValues<{ bedId?: string; bedIdScanned?: boolean }>,
  { title, nextDialog }: ScanBedParameters,
): DialogView {
  const label = "zib.scan-bed-dialog.scan-bed.label";
  return dialogView({
    id: "scan-bed",
    header: { title },
    content: column({
      fullsize: true,
      justify: "center",
      padded: true,
      content: emptyState({
        id: "scan-bed-empty-state",
        icon: { id: "bed-icon", glyph: "scan" },
        title: "zib.scan-bed-dialog.empty-state.title",
        subTitle: bound([roleAccessItemsModel()], (rights) =>
          hasAccessRight(rights, "ZIB.USE_NFC_READER")
            ? "zib.scan-bed-dialog.empty-state-nfc.sub-title"
            : "zib.scan-bed-dialog.empty-state.sub-title",
        ),
      }),
    }),
    footer: typedScanInput({
      id: "bed-id",
      label,
      data: bedId,
      focus: true,
      keepFocus: true,
      types: [{ id: "bedid", label, valid: bedIdScanned }],
      typeValidation: { validate: () => "bedid" },
      action: runRequest({
        request: BedApi.getBedInformation({ bedId }),
        // A successful call is not enough: the answer may be null, empty or without a type, as {
        // bedInformation: { bedId: "TAG-9" } } is, and each counts as unknown. The whole answer is
        // handed on, not just the bed inside it, because takeBed uses it as the fallback for its
        // own request.
        onSuccess: (bedInformation) =>
          bedInformation?.bedInformation?.bedType
            ? openDialog({ dialog: nextDialog, parameter: { bedInformation } })
            : [
                showToast({ message: "zib.scan-bed-dialog.unknown-bed.error", type: "ERROR" }),
                setDialogValue(bedId, undefined),
                setDialogValue(bedIdScanned, undefined),
              ],
      }),
    }),
  });
}
