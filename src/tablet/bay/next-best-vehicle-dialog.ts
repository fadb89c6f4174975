import {
  type Action,
  button,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  observeActive,
  openDialog,
  reloadDialogValue,
  requestModel,
  showToast,
} from "#platform";
import { type BestJobOrVehicleAnswer, JobApi } from "#services/jobs/job-api.ts";
import { JobDetailDialog } from "../jobs/job-detail-dialog.ts";
import { VehicleDetailDialog } from "../openers.ts";

interface NextBestVehicleValues {
  bestJobOrVehicleResponse?: BestJobOrVehicleAnswer | null;
}

/** Leads to what is to be done next: once when it opens, and then whenever the user asks for more. */
export function NextBestVehicleDialog(values: DialogValues<NextBestVehicleValues>): DialogView {
  const { bestJobOrVehicleResponse } = values;
  values.bestJobOrVehicleResponse = requestModel(JobApi.bestJobOrVehicle({}));
  observeActive([bestJobOrVehicleResponse], openBest);
  return dialogView({
    id: "next-best-vehicle",
    header: { title: "zib.next-best-vehicle-dialog.header.title" },
    content: emptyState({
      id: "empty-state",
      icon: { id: "tools-icon", glyph: "wrench" },
      title: "",
    }),
    footer: button({
      id: "next-best-vehicle-button",
      label: "zib.next-best-vehicle-button.label",
      primary: true,
      action: reloadDialogValue(bestJobOrVehicleResponse),
    }),
  });
}

/** A job comes with its vehicle, so it goes first. */
function openBest(answer: BestJobOrVehicleAnswer | null | undefined): Action {
  const { bestJob, bestVehicle } = answer ?? {};
  if (bestJob)
    return openDialog({
      dialog: JobDetailDialog,
      parameter: { jobKey: bestJob.key, jobClassification: "ORDER" },
    });
  if (bestVehicle)
    return openDialog({
      dialog: VehicleDetailDialog,
      parameter: {
        handlingUnit: bestVehicle,
        callerContext: "NextBestVehicle",
        isTechnician: false,
      },
    });
  return showToast({ message: "zib.next-best-vehicle-dialog.no-best-vehicle", type: "ERROR" });
}
