import { refuseScan } from "#library/commands.ts";
import { displayNameOf, formatPosition } from "#library/formatters.ts";
import { whileThere } from "#library/one-of-a-list.ts";
import { levelNumbers, placeOfWagon } from "#library/trains/wagons.ts";
import { keepPlace } from "#library/visits/kept-place.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type Action,
  bound,
  button,
  type Control,
  column,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  type Nothing,
  observe,
  observeActive,
  openDialog,
  outputField,
  panel,
  reportFailure,
  requestModel,
  returnToDialog,
  row,
  runRequest,
  type Step,
  scanInput,
  segmentedButtons,
  select,
  setDialogValue,
  text,
  textLabel,
} from "#platform";
import {
  ReceiveTrainApi,
  type TrainVisit,
  type TrainWagon,
} from "#services/trains/receive-train-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { TrainReceiveVehicleDialog } from "./train-receive-vehicle-dialog.ts";

interface ScanVehiclesValues {
  visit?: TrainVisit;
  selectedWagon?: TrainWagon | null;
  /** 1 is the lowest. */
  selectedLevel?: number | null;
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
  /** Where the user stood when he scanned it. He may have gone on before the answer comes. */
  scannedOn?: { wagon: TrainWagon; level: number };
  lastReceivedHandlingUnit?: HandlingUnit;
  addHu?: boolean;
}
type Values = DialogValues<ScanVehiclesValues>;

/** Vehicles come off the train wagon by wagon, level by level. */
export function ScanVehiclesDialog(values: Values, { visitKey }: { visitKey: string }): DialogView {
  const { visit, selectedWagon, selectedLevel, lastReceivedHandlingUnit } = values;
  values.visit = requestModel(ReceiveTrainApi.getRTVisit({ visitKey }));
  whileThere(visit, visitKey);
  keepPlace("RECEIVING", visitKey, { selectedWagon, selectedLevel });
  observe(
    [visit],
    (train) =>
      train &&
      !selectedWagon.value &&
      !selectedLevel.value && [
        setDialogValue(selectedWagon, train.trainWagons?.[0]),
        setDialogValue(selectedLevel, train.levels),
      ],
  );
  observeActive([values.selectedHandlingUnit], (unit) => unit && receive(values, unit, visitKey));
  const title = bound([visit], (train) => train?.displayCode);
  return dialogView({
    id: "scan-vehicles-dialog",
    header: {
      title,
      contextMenu: {
        title,
        actions: [
          {
            id: "finish-receiving",
            label: "zib.receive-train.scan-vehicles.context-menu.finish-receiving",
            action: returnToDialog({ dialogId: "select-train-visit-dialog" }),
          },
        ],
      },
    },
    markForGoBackAction: true,
    reads: [visit],
    content: [
      panel({
        id: "wagon-information",
        header: { title: "zib.receive-train.scan-vehicles.train-information.card.title" },
        content: bound([visit], (train) =>
          train
            ? column({
                padded: false,
                content: [
                  wagonSelect(values, train),
                  levelSelect(values, train),
                  wagonSteps(values, train),
                ],
              })
            : [],
        ),
      }),
      textLabel({
        id: "last-received-vehicle-header",
        text: "zib.receive-train.scan-vehicles.last-received-vehicle.header",
      }),
      panel({
        id: "last-received-vehicle",
        header: {
          title: bound([lastReceivedHandlingUnit], displayNameOf),
          color: "light-grey",
        },
        content: outputField({
          id: "position",
          label: "zib.receive-train.position",
          value: bound([lastReceivedHandlingUnit], (unit) => formatPosition(unit) || "-"),
        }),
      }),
    ],
    footer: scanInput({
      id: "vehicle-scan",
      label: "zib.receive-train.scan-vehicles.vehicle-scan.label",
      instruction: "zib.receive-train.scan-vehicles.vehicle-scan.instruction",
      data: values.scannedHandlingUnit,
      keepScannedValue: true,
      inTurn: true,
      action: searchVehicle(values, visitKey),
    }),
  });
}

// ---- Where on the train

const wagonSelect = ({ selectedWagon }: Values, { trainWagons }: TrainVisit): Control =>
  select<TrainWagon>({
    id: "wagon",
    label: "zib.receive-train.wagon",
    items: trainWagons,
    title: ({ sequenceInTrain, wagonNo }) => `${sequenceInTrain} | ${wagonNo}`,
    data: selectedWagon,
    required: true,
  });

/** A train with one level leaves nothing to choose. */
function levelSelect({ selectedLevel }: Values, { levels }: TrainVisit): Control | Nothing {
  const numbers = levelNumbers(levels);
  if (numbers.length > 3)
    return select<number>({
      id: "level",
      label: "zib.receive-train.level",
      items: numbers,
      title: String,
      data: selectedLevel,
      required: true,
    });
  return (
    numbers.length > 1 &&
    segmentedButtons<number>({
      id: "level",
      buttons: numbers.map((level) => ({
        value: level,
        title: text("zib.receive-train.level-value", level),
      })),
      data: selectedLevel,
    })
  );
}

function wagonSteps({ selectedWagon }: Values, { trainWagons = [] }: TrainVisit): Control {
  const place = bound([selectedWagon], (wagon) => placeOfWagon(trainWagons, wagon));
  const stepButton = (id: string, wagonAt: (place: number) => TrainWagon | undefined) =>
    button({
      id,
      label: `zib.receive-train.scan-vehicles.${id}.button.label`,
      style: "outline",
      isEnabled: bound([place], (now) => !!wagonAt(now)),
      action: conditionalAction([place], (now) => setDialogValue(selectedWagon, wagonAt(now))),
    });
  return row({
    scaleItems: true,
    content: [
      stepButton("previous-wagon", (now) => trainWagons[now - 2]),
      // From a wagon that has been taken out nobody steps on to the first one: he says where he stands.
      stepButton("next-wagon", (now) => (now ? trainWagons[now] : undefined)),
    ],
  });
}

// ---- From the scan to the vehicle

const searchVehicle = (values: Values, visitKey: string): Step =>
  conditionalAction([values.visit], (train) => {
    const [chosen, level] = [values.selectedWagon.value, values.selectedLevel.value];
    const wagon = train?.trainWagons?.find(({ key }) => key === chosen?.key);
    if (!wagon || !level) return refuseScan("zib.receive-train.scan-vehicles.no-wagon");
    return [
      setDialogValue(values.selectedHandlingUnit, undefined),
      setDialogValue(values.scannedOn, { wagon, level }),
      scanHandlingUnitAction(
        ({ search }) =>
          ReceiveTrainApi.searchHandlingUnitForLinking({ search, visitKey, wagonKey: wagon.key }),
        values,
        true,
      ),
    ];
  });

function receive(values: Values, unit: HandlingUnit, visitKey: string): Action | Nothing {
  const scannedOn = values.scannedOn.value;
  if (!scannedOn) return;
  const { wagon, level } = scannedOn;
  return openDialog({
    dialog: TrainReceiveVehicleDialog,
    parameter: {
      handlingUnit: unit,
      trainInfo: { visitKey, wagonKey: wagon.key, level },
      wagonPositionCode: wagon.position?.code,
      postReceiveActions: showReceived(values, unit),
    },
  });
}

/** With the place that it has got. Then the next one can be scanned. */
const showReceived = (values: Values, { key }: HandlingUnit): Action => [
  runRequest({
    request: HandlingUnitApi.getHandlingUnit({ key }),
    onSuccess: (unit) => unit && setDialogValue(values.lastReceivedHandlingUnit, unit),
    onError: reportFailure,
  }),
  setDialogValue(values.scannedHandlingUnit, ""),
  setDialogValue(values.selectedHandlingUnit, undefined),
];
