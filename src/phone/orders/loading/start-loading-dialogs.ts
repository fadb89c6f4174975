import {
  type StartLoading,
  startLoadingDialog,
} from "#library/orders/loading/start-loading-dialog.ts";
import { findByScan, grantedSteps, QuickScanDialog } from "#library/quick-scan-dialog.ts";
import {
  type Action,
  bound,
  conditionalAction,
  openDialog,
  roleAccessItemsModel,
  setDialogValue,
} from "#platform";

/** Whoever may scan place and trailer does so before he sees the form. */
const quickScan =
  (info: "loading" | "unloading") =>
  (form: StartLoading): Action => {
    const { availablePositions, availableHandlingUnitsResponse } = form;
    const positionOf = (code: string) => findByScan(availablePositions.value, code);
    const trailerOf = (code: string) =>
      findByScan(
        availableHandlingUnitsResponse.value?.trailers?.map((one) => ({ ...one, code: one.key })),
        code,
      );
    return conditionalAction([roleAccessItemsModel()], (rights) => {
      const steps = grantedSteps(rights, [
        {
          name: "currentposition",
          right: "ZIB.TRUCKLOADING.QUICKSCAN.CURRENTPOSITION",
          label: "zib.quick-scan.current-position",
          accepts: positionOf,
          take: (code) => setDialogValue(form.selectedPosition, positionOf(code)),
        },
        {
          name: "handlingUnit",
          right: "ZIB.TRUCKLOADING.QUICKSCAN.HANDLINGUNIT",
          label: "zib.quick-scan.handlingUnit",
          accepts: trailerOf,
          take: (code) => setDialogValue(form.selectedHandlingUnit, trailerOf(code)),
        },
      ]);
      return (
        steps.length > 0 &&
        openDialog({
          dialog: QuickScanDialog,
          parameter: {
            id: "quickscan",
            title: `zib.truck-${info}.quickScan.dialog.title`,
            steps,
            isReady: bound(
              [availablePositions, availableHandlingUnitsResponse],
              (positions, trailers) => positions && trailers,
            ),
          },
        })
      );
    });
  };

export const StartLoadingHandlingUnitDialog = startLoadingDialog("LOADING", quickScan("loading"));
export const StartUnloadingHandlingUnitDialog = startLoadingDialog(
  "UNLOADING",
  quickScan("unloading"),
);
