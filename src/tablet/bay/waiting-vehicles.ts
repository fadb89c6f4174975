// The list of vehicles that wait, in the selection and in each of its groups.

import { formatDisplayName, formatPosition } from "#library/formatters.ts";
import { hasValue } from "#library/search.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  conditionalAction,
  type DataModel,
  featureFlagModel,
  list,
  listItem,
  momentText,
  openDialog,
  type Readable,
  readBeside,
  showToast,
} from "#platform";
import { FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { VpcVehicleList } from "#services/units/unit-requests.ts";
import { VehicleDetailDialog } from "../openers.ts";
import { selectNextVehicleActions } from "./move-out.ts";
import type { CallerContext, VehicleSelectionParameters } from "./vehicle-detail-values.ts";
import { lastedEndOrder, matchesVpcVehicleSearch, type WaitingVehicle } from "./vehicle-groups.ts";

export interface WaitingList extends VehicleSelectionParameters {
  callerContext: CallerContext;
  /** As the backend gives it, with all groups. */
  response: DataModel<VpcVehicleList | undefined>;
  /** One text for both lists and for their groups. */
  listFilter: DataModel<string | null | undefined>;
}

type Selected = DataModel<WaitingVehicle[] | undefined>;

export const waitingVehicles = (
  id: string,
  vehicles: Readable<WaitingVehicle[] | undefined>,
  selected: Selected,
  waiting: WaitingList,
): Control =>
  list<WaitingVehicle>({
    id,
    data: vehicles,
    noDataInfo: { title: "zib.noHandlingUnits" },
    filter: bound(
      [waiting.listFilter],
      (search) => (entry: WaitingVehicle) => matchesVpcVehicleSearch(search, entry),
    ),
    sort: waiting.isTechnician ? lastedEndOrder : undefined,
    selectable: waiting.isMoveOutAndNextVin && "single",
    selectedItems: selected,
    listItem: (entry) => vpcVehicleListItem(entry, waiting),
  });

function vpcVehicleListItem(entry: WaitingVehicle, waiting: WaitingList): Control {
  const { handlingUnit: vehicle } = entry;
  const name = formatDisplayName(vehicle);
  const reference = entry.technicalReferenceNumber;
  const layout = waiting.isTechnician
    ? {
        title: entry.technicalOrderDescription,
        subTitle: `${name} - ${hasValue(reference) ? reference : "/ -"}`,
        longText: entry.technicalInstruction,
        timeInfo: momentText(entry.lastedEnd),
      }
    : {
        title: entry.orderDescriptions,
        subTitle: name,
        longText: entry.additionalDescription2,
        timeInfo: momentText(entry.firstScheduledStart),
      };
  return listItem({
    id: "vehicle",
    identifier: formatPosition(vehicle),
    ...layout,
    shortText: entry.additionalDescription1,
    tags: [
      vehicle.vpcReservation && {
        id: "reserved",
        value: "zib.vpc-vehicle-selection-dialog.reserved",
        color: "light-orange",
      },
    ],
    action: waiting.isMoveOutAndNextVin ? undefined : openVehicle(vehicle, waiting),
  });
}

/** Two bays must not begin with the same one: the list may be older than a colleague's reservation. */
function openVehicle(
  handlingUnit: HandlingUnit,
  { callerContext, isTechnician }: WaitingList,
): Action {
  const open = openDialog({
    dialog: VehicleDetailDialog,
    parameter: { handlingUnit, callerContext, isTechnician },
  });
  return callbackAction(() => {
    if (!isReserving().value) return open;
    return conditionalAction(
      [HandlingUnitApi.vpcReservationCheckReservation({ vin: handlingUnit.key })],
      ({ isReserved }) =>
        isReserved
          ? [
              showToast({
                message: "zib.vpc-vehicle-selection-dialog.already-reserved",
                type: "ERROR",
              }),
              readBeside,
            ]
          : open,
    );
  });
}
const isReserving = () => featureFlagModel(FeatureFlag.VPCRESERVEHANDLINGUNITRESERVATIONENABLED);

/** Only while another vehicle is moved out. */
export const nextVehicleBar = (
  selected: Selected,
  { currentHandlingUnit, isMoveOutAndNextVin, callerContext, isTechnician }: WaitingList,
): Control =>
  actionBar({
    id: "action-bar",
    actions: bound(
      [selected],
      (chosen) =>
        isMoveOutAndNextVin &&
        currentHandlingUnit &&
        selectNextVehicleActions({
          nextVehicle: chosen?.[0]?.handlingUnit,
          currentHandlingUnit,
          callerContext,
          isTechnician,
        }),
    ),
  });
