import { type BarcodesValues, barcodesOfJob } from "#library/jobs/barcodes.ts";
import { type DialogValues, type DialogView, dialogView } from "#platform";
import type { Job } from "#services/jobs/jobs.ts";

export const VpcOrderBarcodesDialog = (
  values: DialogValues<BarcodesValues>,
  { job }: { job: Job },
): DialogView =>
  dialogView({
    id: "vpc-order-barcodes",
    header: { title: "zib.vpc-order-barcodes-dialog.header.title" },
    content: barcodesOfJob(values, job, {
      workOrderNo: "zib.vpc-order-barcodes-dialog.work-order-no.label",
      licensePlate: "zib.vpc-order-barcodes-dialog.license-plate.label",
    }),
  });
