import { displayNameOf } from "#library/formatters.ts";
import { getIcon } from "#library/icons.ts";
import {
  type Action,
  type BackendRequest,
  bound,
  button,
  type Control,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  hiddenUnlessRight,
  list,
  listItem,
  momentText,
  openDialog,
  readAgain,
  requestModel,
  row,
  scanInput,
  setDialogValue,
} from "#platform";
import { UseCase } from "#services/basics.ts";
import type { Location } from "#services/master-data/positions.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitStatus } from "#services/units/handling-units.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { LoadingDirection, TransportMeans, Visit } from "#services/visits/visits.ts";
import { withIncomingTallySession } from "./offline-tally.ts";
import { TallyReceivingDialog } from "./tally-receiving-dialog.ts";
import { TallyScanIncomingDialog } from "./tally-scan-incoming-dialog.ts";
import { TallyScanRestrictionsDialog } from "./tally-scan-restrictions-dialog.ts";

export interface SelectVisitParameters {
  direction: LoadingDirection;
  transportMeans: TransportMeans;
  selectedServices?: DataModel<string[] | undefined>;
  isYzf?: boolean;
  userLocation?: Location | null;
  /** Vehicles go straight to their place in the yard. */
  isTallyReceiving?: boolean;
}

export const visitsFor = ({
  direction,
  transportMeans,
  isYzf,
  userLocation,
}: SelectVisitParameters): BackendRequest<Visit[]> =>
  isYzf
    ? VisitApi.getVisitsByLocation({
        transportMeans,
        direction,
        location: userLocation?.key ?? "",
      })
    : VisitApi.getVisits({ transportMeans, direction });

interface SelectVisitValues {
  currentVisitsResponse?: Visit[];
  /** Found by a search; without one all are shown. */
  foundVisits?: Visit[];
  searchValue?: string | null;
}

/** Which visit is it about? */
export function TallySelectVisitDialog(
  values: DialogValues<SelectVisitValues>,
  parameters: SelectVisitParameters,
): DialogView {
  const { currentVisitsResponse, foundVisits, searchValue } = values;
  const { direction, transportMeans } = parameters;
  values.currentVisitsResponse = requestModel(visitsFor(parameters));
  const search = callbackAction(
    () =>
      searchValue.value &&
      setDialogValue(
        foundVisits,
        VisitApi.getVisitsBySearchValue({
          searchValue: searchValue.value,
          direction,
          transportMeans,
          useCase: UseCase.TALLYSELECTVISIT,
        }),
      ),
  );
  const showAll = [
    setDialogValue(foundVisits, undefined),
    setDialogValue(searchValue, ""),
    readAgain,
  ];
  return dialogView({
    id: "tally-selectvisit-dialog",
    header: { title: "zib.dialog.selectVisit.title" },
    reads: [currentVisitsResponse, foundVisits],
    content: [
      row({
        noWrap: true,
        hidden: bound([featureFlagModel(FeatureFlag.TALLYSELECTVISITSEARCHVALUE)], (isOn) => !isOn),
        content: [
          scanInput({
            id: "search-value",
            label: "zib.tally-select-visit-dialog.search-value.label",
            instruction: "zib.tally-select-visit-dialog.search-value.instruction",
            data: searchValue,
            keepScannedValue: true,
            action: search,
          }),
          button({
            id: "close-button",
            icon: "close",
            iconOnly: true,
            label: "bxl.cancel",
            style: "clear",
            action: showAll,
          }),
        ],
      }),
      list<Visit>({
        id: "tally-select-visit",
        data: bound([foundVisits, currentVisitsResponse], (found, all) => found ?? all),
        listItem: (visit) =>
          visitRow(visit, parameters, openTallyForVisit(visit, parameters, values)),
      }),
    ],
  });
}

function visitRow(
  visit: Visit,
  { isYzf, direction }: SelectVisitParameters,
  action: Action,
): Control {
  return listItem({
    id: "visit",
    icon: getIcon("TransportMeans", visit.visitType),
    identifier: isYzf ? "Rail" : visit.position,
    title: visit.code,
    subTitle: bound([hiddenUnlessRight("ZIB.YMT.SHOW_VISIT_KEY")], (isHidden) =>
      isHidden ? undefined : visit.key,
    ),
    shortText: isYzf ? vinsToDo(visit, direction) : visit.loadingRemark,
    longText: isYzf ? displayNameOf(visit.trips?.[0]?.destination) : visit.unloadingRemark,
    timeInfo: momentText(visit.estimatedTime),
    action,
  });
}

/** On all railcars together. */
export function vinsToDo({ trips = [] }: Visit, direction: LoadingDirection): string {
  const isLoading = direction === "LOADING";
  const done = isLoading ? HandlingUnitStatus.LOADED : HandlingUnitStatus.ONTERMINAL;
  const left = trips
    .flatMap(({ handlingUnits = [] }) => handlingUnits)
    .filter(({ handlingUnitStatus }) => handlingUnitStatus !== done);
  return `${left.length} VINs to ${isLoading ? "load" : "unload"}`;
}

function openTallyForVisit(
  visit: Visit,
  { direction, isYzf, userLocation, isTallyReceiving, selectedServices }: SelectVisitParameters,
  { currentVisitsResponse: visits }: DialogValues<SelectVisitValues>,
): Action {
  if (isTallyReceiving)
    return openDialog({ dialog: TallyReceivingDialog, parameter: { currentVisit: visit, visits } });
  if (direction === "LOADING" || (isYzf && visit.visitType === "TRAIN"))
    return openDialog({
      dialog: TallyScanRestrictionsDialog,
      parameter: { visit, isYzf, location: userLocation, direction },
    });
  return withIncomingTallySession(
    visit,
    openDialog({
      dialog: TallyScanIncomingDialog,
      parameter: { currentVisit: visit, selectedServices },
    }),
  );
}
