import {
  beside,
  bound,
  type Control,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  openDialog,
  type Readable,
  readAgain,
  requestModel,
  runRequest,
  scanInput,
  searchField,
  showToast,
  stickyTopLayout,
  type Tab,
  tabView,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { VpcVehicleList } from "#services/units/unit-requests.ts";
import type { VehicleSelectionParameters } from "./vehicle-detail-values.ts";
import {
  type VehicleGroup,
  vehiclesOf,
  vehiclesOfGroup,
  vpcVehicleGroups,
  type WaitingVehicle,
} from "./vehicle-groups.ts";
import { vpcVinSearchAction } from "./vehicle-scan.ts";
import { nextVehicleBar, type WaitingList, waitingVehicles } from "./waiting-vehicles.ts";

interface VehicleSelectionValues {
  handlingUnitsInBufferResponse?: VpcVehicleList;
  handlingUnitsAtPositionResponse?: VpcVehicleList;
  selectedSegment?: string;
  listFilter?: string | null;
  scannedVin?: string | null;
  selectedVehicleBuffer?: WaitingVehicle[];
  selectedVehicleAtPosition?: WaitingVehicle[];
}

/** What waits for a bay, and what stands there already. While a vehicle is moved out, the next one is chosen here. */
export function VpcVehicleSelectionDialog(
  values: DialogValues<VehicleSelectionValues>,
  parameters: VehicleSelectionParameters,
): DialogView {
  const {
    handlingUnitsInBufferResponse: inBuffer,
    handlingUnitsAtPositionResponse: atPosition,
    listFilter,
  } = values;
  values.handlingUnitsInBufferResponse = requestModel(
    HandlingUnitApi.findHandlingUnitsForVpcInBuffer({}),
  );
  values.handlingUnitsAtPositionResponse = requestModel(
    HandlingUnitApi.findHandlingUnitsForVpcPosition({}),
  );
  const { isTechnician, isMoveOutAndNextVin } = parameters;
  const name = isTechnician ? "technician-vpc-vehicle-selection" : "vpc-vehicle-selection";
  return dialogView({
    id: isMoveOutAndNextVin ? `${name}-move-out-and-next-vehicle` : name,
    markForGoBackAction: true,
    header: { title: "zib.vpc-vehicle-selection-dialog.header.title" },
    reads: [inBuffer, atPosition],
    content: tabView({
      selectedTab: values.selectedSegment,
      tabs: [
        waitingTab(
          "handling-units-in-buffer",
          { ...parameters, callerContext: "VehicleInVpcBuffer", response: inBuffer, listFilter },
          values.selectedVehicleBuffer,
        ),
        waitingTab(
          "handling-units-at-position",
          {
            ...parameters,
            callerContext: "VehicleAtVpcPosition",
            response: atPosition,
            listFilter,
          },
          values.selectedVehicleAtPosition,
          takeVehicleHere(values),
        ),
      ],
    }),
  });
}

function waitingTab(
  id: string,
  waiting: WaitingList,
  selected: DataModel<WaitingVehicle[] | undefined>,
  scan?: Control,
): Tab {
  const { response, listFilter, currentHandlingUnit } = waiting;
  const vehicles = bound([response], (answer) => vehiclesOf(answer, currentHandlingUnit));
  const isGrouped = bound([response], (answer) => !!answer?.groupingLabel);
  return {
    id,
    title: `zib.vpc-vehicle-selection-dialog.${id}-tab.title`,
    content: stickyTopLayout({
      fixedContentTop: [scan, searchField({ id: "search", data: listFilter })],
      content: bound([isGrouped], (grouped) =>
        grouped
          ? groupList(`${id}-list`, vehicles, waiting)
          : waitingVehicles(`${id}-list`, vehicles, selected, waiting),
      ),
    }),
    footer: bound([isGrouped], (grouped) => !grouped && nextVehicleBar(selected, waiting)),
  };
}

const groupList = (
  id: string,
  vehicles: Readable<WaitingVehicle[] | undefined>,
  waiting: WaitingList,
) =>
  list<VehicleGroup>({
    id,
    data: bound(
      [vehicles, waiting.listFilter],
      (all, search) => all && vpcVehicleGroups(all, search),
    ),
    listItem: ({ key, count }) =>
      listItem({
        id: "group",
        title: key,
        subTitle: count,
        action: openDialog({
          dialog: VpcGroupedVehicleDialog,
          parameter: { ...waiting, groupingValue: key },
        }),
      }),
  });

/** A vehicle that has been brought without the office knowing stands here from now on. */
const takeVehicleHere = ({ scannedVin }: DialogValues<VehicleSelectionValues>): Control =>
  scanInput({
    id: "handling-unit-scan",
    label: "zib.vpc-vehicle-selection-dialog.handling-unit-scan.label",
    instruction: "zib.vpc-vehicle-selection-dialog.handling-unit-scan.instruction",
    data: scannedVin,
    action: vpcVinSearchAction(HandlingUnitApi.searchHandlingUnitsVpc, scannedVin, ({ key }) =>
      runRequest({
        request: HandlingUnitApi.handlingUnitPositionChange({ key, positionChangeParameter: {} }),
        onSuccess: [
          showToast({
            message: "zib.vpc-vehicle-selection-dialog.handling-unit-scan.success.message",
          }),
          beside(readAgain),
        ],
      }),
    ),
  });

/** One group of the selection. It follows the list and the search that it was opened from. */
export function VpcGroupedVehicleDialog(
  { selectedVehicles }: DialogValues<{ selectedVehicles?: WaitingVehicle[] }>,
  { groupingValue, ...waiting }: WaitingList & { groupingValue: string },
): DialogView {
  const { response, listFilter, currentHandlingUnit } = waiting;
  const vehicles = bound([response], (answer) => {
    const all = vehiclesOf(answer, currentHandlingUnit);
    return all && vehiclesOfGroup(all, groupingValue);
  });
  return dialogView({
    id: "vpc-grouped-vehicle-dialog",
    header: { title: groupingValue },
    reads: [response],
    content: stickyTopLayout({
      fixedContentTop: searchField({ id: "search", data: listFilter }),
      content: waitingVehicles("grouped-handling-units-list", vehicles, selectedVehicles, waiting),
    }),
    footer: nextVehicleBar(selectedVehicles, waiting),
  });
}
