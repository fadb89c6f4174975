// A trailer is reported free or full.
import {
  type Action,
  actionBar,
  type ButtonOptions,
  bound,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  observe,
  openDialog,
  openStartDialog,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  setDialogValue,
  showToast,
  text,
  textInput,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { type CreatingValues, creatingButton } from "../creating-button.ts";
import { positionSelect } from "../selects.ts";
import { pickTrailerDialog } from "./trailer-list.ts";

const handlingUnitType = "TRAILER";
const reported = (message: string, key: string): Action => [
  openStartDialog(),
  showToast({ message: text(message, key) }),
];

export const TrailerReportFullListDialog = pickTrailerDialog({
  id: "trailer-report-full-list-dialog",
  title: "zib.reportTrailerFull",
  request: () => HandlingUnitApi.getHandlingUnitsToBeReportedFull({ handlingUnitType }),
  pick: ({ key }) =>
    runRequest({
      request: HandlingUnitApi.setHandlingUnitFull({ key }),
      confirmation: {
        title: text("zib.reportSpecificTrailerFull", key),
        message: "zib.confirmReportTrailerFull",
        confirmLabel: "zib.ok",
        cancelLabel: "zib.cancel",
      },
      onSuccess: reported("zib.trailerReportedFull", key),
    }),
});

export const TrailerReportFreeListDialog = pickTrailerDialog({
  id: "trailer-report-free-list-dialog",
  title: "zib.reportTrailerFree",
  request: () => HandlingUnitApi.getHandlingUnitsToBeReportedFree({ handlingUnitType }),
  pick: ({ key }) =>
    openDialog({
      dialog: TrailerReportFreeDialog,
      transition: "forward",
      parameter: { trailer: key },
    }),
});

interface ReportFreeValues extends CreatingValues {
  positions?: Position[];
  selectedPosition?: Position | null;
}

/** Where does it stand, and who takes care of it? */
export function TrailerReportFreeDialog(
  values: DialogValues<ReportFreeValues>,
  { trailer }: { trailer: string },
): DialogView {
  const { selectedPosition } = values;
  values.positions = requestModel(MasterDataApi.getTrailerPositions({}));
  const resourceInformation = requestModel(ResourceApi.getResourceInformation({}));
  observe(
    [resourceInformation],
    (resource) =>
      !selectedPosition.value && setDialogValue(selectedPosition, resource?.lastPosition),
  );
  return dialogView({
    id: "trailer-report-free-dialog",
    header: { title: "zib.reportTrailerFree" },
    reads: [whileMissing(values.positions), whileMissing(resourceInformation)],
    readonly: values.unanswered,
    content: [
      textInput({ id: "trailer", label: "zib.trailer", preset: trailer, readonly: true }),
      positionSelect({
        id: "start-position",
        label: "zib.report-trailer-free.position",
        items: values.positions,
        data: selectedPosition,
      }),
    ],
    footer: actionBar({
      id: "trailer-free-actions",
      actions: bound([roleAccessItemsModel()], (rights) => [
        hasAccessRight(rights, "ZIB.TRAILER.FREE_SELFASSIGN") &&
          reportFree(values, trailer, {
            id: "report-free-selfassign",
            label: "zib.reportTrailerFreeSelfAssign",
            selfassign: true,
          }),
        reportFree(values, trailer, {
          id: "report-free",
          label: "zib.reportTrailerFree",
          primary: true,
          selfassign: false,
        }),
      ]),
    }),
  });
}

const reportFree = (
  values: DialogValues<ReportFreeValues>,
  key: string,
  { selfassign, ...button }: ButtonOptions & { id: string; selfassign: boolean },
): ButtonOptions =>
  creatingButton(values, {
    ...button,
    create: callbackAction(() =>
      runRequest({
        request: HandlingUnitApi.setHandlingUnitFree({
          key,
          request: { position: values.selectedPosition.value?.code, selfassign },
        }),
        onSuccess: reported("zib.trailerReportedFree", key),
      }),
    ),
  });
