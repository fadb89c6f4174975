// The numbers of a job as bar codes, for other devices to scan.
import {
  barcodeView,
  bound,
  type Content,
  type DialogValues,
  emptyState,
  list,
  listItem,
  localStorageValue,
  observe,
  setLocalStorageValues,
  type TextSource,
  textLabel,
} from "#platform";
import type { Job } from "#services/jobs/jobs.ts";

interface Barcode {
  key: "workOrderNo" | "licensePlate";
  label: TextSource;
  value?: string;
}
export interface BarcodesValues {
  barcodes: Barcode[];
  selectedBarcodes: Barcode[];
}

/** The device remembers which one is needed here. */
const remembered = "vpc-order-barcodes-dialog.selected-barcode";

export function barcodesOfJob(
  { barcodes, selectedBarcodes }: DialogValues<BarcodesValues>,
  { key, jobClassification, handlingUnit }: Job,
  labels: Record<Barcode["key"], TextSource>,
): Content {
  const entries: Barcode[] = [
    {
      key: "workOrderNo",
      label: labels.workOrderNo,
      value: jobClassification === "ORDER" ? key : undefined,
    },
    { key: "licensePlate", label: labels.licensePlate, value: handlingUnit?.licensePlate },
  ];
  const wanted = localStorageValue<string>(remembered, "workOrderNo").value;
  barcodes.value = entries;
  selectedBarcodes.value = entries.filter((entry) => entry.key === wanted);
  observe(
    [selectedBarcodes],
    ([chosen]) => chosen && setLocalStorageValues({ [remembered]: chosen.key }),
  );
  const value = bound([selectedBarcodes], ([chosen]) => chosen?.value);
  return [
    list<Barcode>({
      id: "barcodes",
      data: barcodes,
      selectable: "single",
      selectedItems: selectedBarcodes,
      listItem: ({ label }) => listItem({ title: label }),
    }),
    textLabel({ id: "separator", text: "" }),
    barcodeView({ id: "barcode", value, hidden: bound([value], (code) => !code) }),
    emptyState({ id: "field-missing", title: "bxl.noData", hidden: value }),
  ];
}
