// What does this code stand for? A code may name several things at once: a shelf and the parcel on it.
import {
  type Action,
  callbackAction,
  cancelPopover,
  card,
  type DialogValues,
  type DialogView,
  dialogView,
  openPopover,
  type PopoverView,
  popoverView,
  runRequest,
  scanInput,
  showToast,
  text,
} from "#platform";
import { type BarcodeTypeInfo, ResourceApi } from "#services/resources/resource-api.ts";
import { openInformationObjectDetail, tellNotAvailable } from "./information-details.ts";

export function SelectInformationScanDialog({
  informationScan,
}: DialogValues<{ informationScan?: string | null }>): DialogView {
  return dialogView({
    id: "select-information-scan-dialog",
    header: { title: "zib.select-information-scan.dialog.title" },
    content: scanInput({
      id: "information-scan",
      instruction: "zib.select-information-scan.dialog.information-scan.instruction",
      label: "zib.select-information-scan.dialog.information-scan.label",
      data: informationScan,
      keepFocus: true,
      action: callbackAction(() => lookUp(informationScan.value)),
    }),
  });
}

const lookUp = (barcode: string | null | undefined): Action =>
  barcode
    ? runRequest({
        request: ResourceApi.getTypeOfBarcode({ barcode }),
        onSuccess(types) {
          const [only, ...others] = types ?? [];
          if (!only) return tellNotAvailable;
          return others.length
            ? openPopover({ popover: selectPopover, parameters: { barcode, types } })
            : openInformationObjectDetail(barcode, only.informationObjectType);
        },
      })
    : showToast({ message: "Empty ", type: "WARNING" });

const selectPopover = (
  _: DialogValues<object>,
  { barcode, types }: { barcode: string; types: readonly BarcodeTypeInfo[] },
): PopoverView =>
  popoverView({
    id: "select-information-scan-select-popover",
    header: {
      title: "zib.select-information-scan-select-popover.title",
      description: "zib.select-information-scan-select-popover.description",
    },
    content: types.map(({ informationObjectType: type, remark }) =>
      card({
        id: `select-popover-item-${type.toLowerCase()}`,
        title: text(
          "zib.select-information-scan-select-popover.item-desciption",
          `zib.informationobject.enum.${type}`,
          barcode,
        ),
        shortText: remark,
        action: [cancelPopover(), openInformationObjectDetail(barcode, type)],
      }),
    ),
  });
