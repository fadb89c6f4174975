import { refusalOf } from "#library/commands.ts";
import { formatDisplayName } from "#library/formatters.ts";
import { getIcon } from "#library/icons.ts";
import { onceAllAreBooked, vehicleDeed, vehicleInTurn } from "#library/visits/scanned-vehicle.ts";
import { slotInput } from "#library/yard/slot-input.ts";
import {
  type Action,
  actionBar,
  bound,
  button,
  type Control,
  type ControlOptions,
  callbackAction,
  closeDialog,
  column,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  doneHere,
  dropWaitingScans,
  type Failure,
  leadsOn,
  listItem,
  observeActive,
  playFeedback,
  progressBar,
  type Readable,
  readBeside,
  reportFailure,
  requestModel,
  row,
  runRequest,
  scanInput,
  segmentedButtons,
  select,
  setDialogValue,
  text,
  textLabel,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position, PositionScanDirection } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";

interface ReceivingValues {
  blockReponse?: { positions: Position[] };
  laneResponse?: { children: Position[] };
  selectedBlock?: Position | null;
  selectedLane?: Position | null;
  selectedSlot?: number | null;
  selectedDirection?: PositionScanDirection | null;
  vin?: string | null;
  /** Received last. */
  selectedVin?: HandlingUnit;
}
interface ReceivingParameters {
  currentVisit: Visit;
  visits: DataModel<Visit[] | undefined>;
}
type Values = DialogValues<ReceivingValues>;

/** Vehicles come off a vessel and go straight to their slots, one behind the other. */
export function TallyReceivingDialog(
  values: Values,
  { currentVisit, visits }: ReceivingParameters,
): DialogView {
  const { selectedBlock, selectedLane, selectedSlot, selectedDirection, vin } = values;
  values.blockReponse = requestModel(MasterDataApi.getPositionByType({ positionType: "block" }));
  values.laneResponse = requestModel(
    MasterDataApi.getPositionChildren({
      master: bound([selectedBlock], (block) => block?.code ?? ""),
    }),
    { dependsOn: [selectedBlock], loadDataCondition: (block) => block },
  );
  observeActive([selectedBlock], () => setDialogValue(selectedLane, undefined));
  const visit = bound(
    [visits],
    (all) => all?.find(({ key }) => key === currentVisit.key) ?? currentVisit,
  );
  return dialogView({
    id: "tally-receiving-dialog",
    header: { title: "zib.tally-receiving.title" },
    reads: [visits, whileMissing(values.blockReponse), whileMissing(values.laneResponse)],
    content: [
      chosenPlace(
        "block",
        bound([values.blockReponse], (answer) => answer?.positions),
        selectedBlock,
      ),
      chosenPlace(
        "lane",
        bound([values.laneResponse, selectedBlock], (answer, block) => block && answer?.children),
        selectedLane,
      ),
      chosenSlot(values),
      segmentedButtons<PositionScanDirection>({
        id: "tally-receiving.direction-selection",
        data: selectedDirection,
        readonly: bound([selectedSlot], (slot) => !slot),
        buttons: (["DOWN", "UP"] as const).map((direction) => ({
          id: direction,
          value: direction,
          title: `zib.${direction}`,
          icon: getIcon("PositionScanDirection", direction),
        })),
      }),
      textLabel({ id: "tally-receiving.scan-header", text: "zib.tally-receiving.scan-header" }),
      progressBar({
        id: "tally-receiving.unload-progress",
        label: "zib.tally-receiving.unloading-progress.label",
        value: bound([visit], ({ currentUnloadCount }) => currentUnloadCount),
        maximum: bound([visit], ({ totalUnloadCount }) => totalUnloadCount),
      }),
      scanInput({
        id: "tally-receiving.scan-input",
        label: "zib.tally-receiving.scan.label",
        disabledDescription: "zib.tally-receiving.scan.instruction",
        data: vin,
        keepFocus: true,
        inTurn: "slots",
        // Counting down from the first slot leads to none.
        readonly: bound(
          [selectedLane, selectedSlot],
          (lane, slot) => !lane || (typeof slot === "number" && slot < 1),
        ),
        action: callbackAction(() => {
          const [scanned, before] = [vin.value, values.selectedVin.value];
          const next = callbackAction(() => receive(values, currentVisit, scanned ?? "", before));
          return vehicleInTurn(scanned, next);
        }),
      }),
      column({
        content: bound(
          [values.selectedVin],
          (unit) =>
            unit && [
              textLabel({
                id: "tally-receiving.last-vehicle-header",
                text: "zib.tally-receiving.last-vehicle-header",
              }),
              lastVehicle(unit),
            ],
        ),
      }),
    ],
    footer: actionBar({
      id: "tally-receiving.action-bar",
      actions: [
        {
          id: "tally-receiving.finish-button",
          label: "zib.tally-receiving.finish-button.label",
          action: onceAllAreBooked(closeDialog()),
        },
      ],
    }),
  });
}

// ---- Where

/** A choice with its neighbours: who has filled a lane goes on to the next one. */
function chosenPlace(
  name: "block" | "lane",
  places: Readable<readonly Position[] | null | undefined>,
  chosen: DataModel<Position | null | undefined>,
): Control {
  const neighbour = (step: 1 | -1) =>
    bound([places, chosen], (all, now) => {
      const index = all?.findIndex(({ code }) => code === now?.code) ?? -1;
      return index < 0 ? undefined : all?.[index + step];
    });
  const toNeighbour = (side: "prev" | "next") => {
    const next = neighbour(side === "next" ? 1 : -1);
    return sideButton(name, side, next, () => setDialogValue(chosen, next.value));
  };
  return row({
    noWrap: true,
    content: [
      toNeighbour("prev"),
      select<Position>({
        id: `tally-receiving.${name}`,
        label: `zib.tally-receiving.${name}.label`,
        items: places,
        title: formatDisplayName,
        data: chosen,
      }),
      toNeighbour("next"),
    ],
  });
}

type Slot = number | null | undefined;
const slotAfter = (slot: Slot, direction: PositionScanDirection | null | undefined) =>
  typeof slot === "number" ? (direction === "UP" ? slot + 1 : Math.max(0, slot - 1)) : slot;
const back = (slot: Slot) => Math.max(1, (slot ?? 1) - 1);
const on = (slot: Slot) => (slot ?? 0) + 1;

function chosenSlot(values: Values): Control {
  const { selectedLane, selectedSlot } = values;
  const due = slotDue(values);
  const to = (step: typeof on) => () => setDialogValue(selectedSlot, step(selectedSlot.value));
  // It is tapped by the number that stands there, and has its turn when the value has followed.
  const isBehindFirst = bound([selectedSlot, due], (...slots) =>
    slots.some((one) => one && one > 1),
  );
  return row({
    noWrap: true,
    content: [
      sideButton("slot", "prev", isBehindFirst, to(back)),
      slotInput({
        id: "tally-receiving.slot",
        label: "zib.tally-receiving.slot.label",
        place: selectedLane.member("code"),
        data: selectedSlot,
        due,
      }),
      sideButton("slot", "next", true, to(on)),
    ],
  });
}
/** For the next vehicle: whoever leaves a slot free goes by the number that he reads, and may be vehicles ahead of the answers. */
const slotDue = ({ selectedSlot, selectedDirection }: Values) =>
  bound([selectedSlot, selectedDirection, doneHere], (slot, direction, ahead) =>
    ahead.reduce<Slot>(
      (due, button) =>
        button ? (button === "slot-next" ? on : back)(due) : slotAfter(due, direction),
      slot,
    ),
  );

const sideButton = (
  name: string,
  side: "prev" | "next",
  isEnabled: ControlOptions["isEnabled"],
  action: () => Action,
): Control =>
  button({
    id: side === "prev" ? `tally-receiving.${name}-prev` : `${name}-next`,
    icon: side === "prev" ? "previous" : "next",
    iconOnly: true,
    label: bound(
      [text(`zib.tally-receiving.${name}.label`)],
      (place) => `${place} ${side === "prev" ? "−1" : "+1"}`,
    ),
    style: "clear",
    isEnabled,
    // A step from slot to slot goes on from where the vehicles before it have come to.
    inTurn: name === "slot" ? "each" : undefined,
    action: callbackAction(action),
  });

// ---- Scan after scan

/** Whatever was read behind a vehicle that has not got its slot would get it in its place. */
const refused = (failure: Failure): Action => [
  playFeedback({ sound: "ERROR", vibrate: true }),
  reportFailure(failure),
  dropWaitingScans,
];

function receive(
  values: Values,
  visit: Visit,
  scanned: string,
  before: HandlingUnit | undefined,
): Action {
  const place = {
    lane: values.selectedLane.value?.code ?? "",
    slot: values.selectedSlot.value ?? undefined,
  };
  return runRequest({
    request: VisitApi.searchHandlingUnitsTally({ search: scanned }),
    onError: refused,
    onSuccess: (found) => {
      const failure = refusalOf(found, { code: 500 });
      if (failure) return refused({ message: failure });
      const [unit, ...others] = found?.handlingUnits ?? [];
      if (!unit || others.length) return refused({ message: "zib.tally-receiving.no-vin-found" });
      const { value: received } = values.selectedVin;
      // It has just been asked about, under another code: it has its slot.
      if (received !== before && received?.key === unit.key) return;
      return runRequest({
        ...vehicleDeed(scanned),
        request: ResourceApi.reportPositionScan({
          reportedPositionScans: [
            {
              handlingUnit: unit.key,
              newPosition: place.lane,
              newSlot: String(place.slot ?? ""),
              visit: visit.key,
            },
          ],
        }),
        onError: refused,
        onSuccess: ([received]) => [
          values.vin.value === scanned && setDialogValue(values.vin, ""),
          setDialogValue(values.selectedVin, received),
          goOn(values, place),
          readBeside,
          playFeedback({
            sound: "SUCCESS",
            userFeedback: { message: "zib.tally-receiving.position-scan.success", type: "SUCCESS" },
          }),
        ],
      });
    },
  });
}

/** To the next slot, unless the user has chosen another one meanwhile. */
const goOn = (
  { selectedLane, selectedSlot, selectedDirection }: Values,
  { lane, slot }: { lane: string; slot?: number },
) =>
  callbackAction(
    () =>
      slot !== undefined &&
      leadsOn() &&
      selectedLane.value?.code === lane &&
      selectedSlot.value === slot &&
      setDialogValue(selectedSlot, slotAfter(slot, selectedDirection.value)),
  );

const lastVehicle = ({ key, make, model, position, finalDestination, slot }: HandlingUnit) =>
  listItem({
    id: "last-vehicle",
    identifier: key,
    title: [make, model].filter(Boolean).join(" "),
    subTitle: text("zib.tally-receiving.last-vehicle-position", position?.name),
    shortText:
      finalDestination &&
      text("zib.tally-receiving.last-vehicle-final-destination", finalDestination.name),
    longText: text("zib.tally-receiving.last-vehicle-slot", slot),
  });
