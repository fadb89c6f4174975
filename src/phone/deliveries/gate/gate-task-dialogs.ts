// Trucks that can't pass the gate by themselves.

import { getColor } from "#library/icons.ts";
import { whileListed } from "#library/one-of-a-list.ts";
import {
  actionBar,
  type ButtonOptions,
  badge,
  bound,
  type Control,
  column,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  list,
  listItem,
  type Nothing,
  navigationTile,
  openDialog,
  outputField,
  requestModel,
  row,
  runRequest,
  text,
  textInput,
} from "#platform";
import type { GateTask, UserComment } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { CheckList } from "#services/orders/check-lists.ts";
import {
  ChecklistOverviewDialog,
  CurrentGateTasksDialog as CurrentGateTasks,
  DeliveryCommentsDialog,
} from "../../openers.ts";

const typeText = ({ type }: GateTask) => `zib.gate-task.type.${type}`;
const laneTitle = ({ lane }: GateTask) => text("zib.gate-task-detail.header.title", lane);
const newestFirst = (one: GateTask, other: GateTask) =>
  Date.parse(other.creationTime) - Date.parse(one.creationTime);

export function CurrentGateTasksDialog(
  values: DialogValues<{ gateTasks?: GateTask[] }>,
): DialogView {
  const { gateTasks } = values;
  values.gateTasks = requestModel(DeliveryApi.getGateTasks({}));
  return dialogView({
    id: "current-gate-tasks-dialog",
    header: { title: "zib.current-gate-tasks.header.title" },
    // A colleague may have let the truck pass.
    reads: [gateTasks],
    content: list<GateTask>({
      id: "current-gate-tasks-list",
      data: gateTasks,
      sort: newestFirst,
      noDataInfo: { title: "zib.current-gate-tasks.list.empty-placeholder" },
      listItem: (gateTask) =>
        listItem({
          id: "gate-task",
          identifier: gateTask.vehicleLicencePlate,
          title: text("zib.current-gate-tasks.list-item.title", gateTask.lane),
          shortText: typeText(gateTask),
          action: openDialog({ dialog: GateTaskDetailDialog, parameter: { gateTasks, gateTask } }),
        }),
    }),
  });
}

// ---- One task

interface GateTaskValues {
  checkLists?: CheckList[];
  userComments?: UserComment[];
  /** Only what the user has typed: the plates of the delivery stand there until then, and are not sent. */
  enteredVehicleLicencePlate?: string | null;
  enteredTrailerLicencePlate?: string | null;
}
type Values = DialogValues<GateTaskValues>;

export function GateTaskDetailDialog(
  values: Values,
  { gateTasks, gateTask }: { gateTasks: DataModel<GateTask[] | undefined>; gateTask: GateTask },
): DialogView {
  const { checkLists, userComments } = values;
  const { transportId: delivery } = gateTask;
  const task = whileListed(gateTasks, gateTask);
  if (delivery) {
    values.checkLists = requestModel(DeliveryApi.getCheckLists({ delivery }));
    values.userComments = requestModel(DeliveryApi.getUserComments({ delivery }));
  }
  return dialogView({
    id: "gate-task-detail-dialog",
    header: {
      title: laneTitle(gateTask),
      ribbon: bound([task], (shown) => ({
        color: "neutral",
        title: typeText(shown),
        description: shown.vehicleLicencePlate,
      })),
    },
    reads: [gateTasks, checkLists, userComments],
    content: bound([task, checkLists, userComments], (shown, lists, comments) => [
      heading({ id: "instruction-label", style: "bold", text: instructionFor(shown) }),
      ...whatIsWrong(shown, values),
      ...(delivery ? deliveryTiles(delivery, lists ?? [], comments ?? []) : []),
    ]),
    footer: actionBar({
      id: "gate-task-detail-action-bar",
      actions: [
        {
          id: "gate-task-detail-solve",
          label: "zib.gate-task-detail.solve.button.label",
          action: complete(gateTask, values, false),
        },
        {
          id: "gate-task-detail-open-barrier",
          label: "zib.gate-task-detail.open-barrier.button.label",
          primary: true,
          action: complete(gateTask, values, true),
        },
      ],
    }),
  });
}

const complete = (
  { nr }: GateTask,
  { enteredVehicleLicencePlate, enteredTrailerLicencePlate }: Values,
  openBarrier: boolean,
): ButtonOptions["action"] =>
  runRequest({
    request: DeliveryApi.completeGateTask({
      key: String(nr),
      completeGateTaskRequest: {
        openBarrier,
        vehicleLicencePlate: bound([enteredVehicleLicencePlate], typed),
        trailerLicencePlate: bound([enteredTrailerLicencePlate], typed),
      },
    }),
    onSuccess: openDialog({
      dialog: CurrentGateTasks,
      transition: "root",
      userFeedback: { message: "zib.gate-task-complete.complete.button.toast.success" },
    }),
  });
const typed = (plate: string | null | undefined) => plate?.trim() || undefined;

const instructionFor = ({ type, direction }: GateTask) => {
  const what = type === "WRONG_STATE" ? `${type}.${direction}` : type;
  return `zib.gate-task-detail.instruction-label.${what}`;
};

function whatIsWrong(task: GateTask, values: Values): (Control | Nothing)[] {
  switch (task.type) {
    case "WRONG_STATE":
    case "OPEN_CHECKLISTS":
      return [
        badge({
          id: "delivery-state",
          label: "zib.state",
          value: `zib.deliveryState.${task.deliveryState}`,
          color: getColor("DeliveryState", task.deliveryState),
        }),
      ];
    case "WRONG_LICENCEPLATE":
      return [
        scannedAndExpectedPlates(task),
        ...(task.direction === "EXIT" ? [] : plateInputs(task, values)),
      ];
    default:
      return [];
  }
}

/** Side by side, to be compared letter by letter. */
function scannedAndExpectedPlates(task: GateTask): Control {
  const plate = (name: string, value: string | undefined) =>
    outputField({
      id: `${name}-licence-plate-output`,
      label: `zib.gate-task-detail.${name}-licence-plate.label`,
      value,
    });
  return row({
    justify: "space-around",
    paddedItems: false,
    content: [
      column({
        content: [
          plate("scaned-vehicle", task.scannedVehicleLicencePlate),
          plate("entered-vehicle", task.vehicleLicencePlate),
        ],
      }),
      column({
        content: [
          plate("scaned-trailer", task.scannedTrailerLicencePlate),
          plate("entered-trailer", task.trailerLicencePlate),
        ],
      }),
    ],
  });
}

const plateInputs = (task: GateTask, values: Values): Control[] => [
  heading({
    id: "delivery-data-update-header",
    text: "zib.gate-task-detail.delivery-data-update.value",
    style: "form-header",
  }),
  textInput({
    id: "vehicle-licence-plate-input",
    label: "zib.gate-task-detail.vehicle-licence-plate-input.label",
    data: values.enteredVehicleLicencePlate,
    preset: task.vehicleLicencePlate,
  }),
  textInput({
    id: "trailer-licence-plate-input",
    label: "zib.gate-task-detail.trailer-licence-plate-input.label",
    data: values.enteredTrailerLicencePlate,
    preset: task.trailerLicencePlate,
  }),
];

const deliveryTiles = (
  delivery: string,
  lists: readonly CheckList[],
  comments: readonly UserComment[],
): Control[] => [
  heading({ id: "delivery-information-label", text: "", style: "form-header" }),
  navigationTile({
    id: "checklist-quantity-item",
    title: "zib.gate-task-detail.checklist-quantity-item.title",
    quantity: lists.length,
    state: lists.some(({ checkListState }) => checkListState === "OPEN")
      ? "UNREAD_MANDATORY"
      : "READ",
    action: openDialog({ dialog: ChecklistOverviewDialog, parameter: { delivery } }),
  }),
  navigationTile({
    id: "usercomment-quantity-item",
    title: "zib.gate-task-detail.usercomment-quantity-item.title",
    quantity: comments.length,
    state: comments.length ? "UNREAD" : "READ",
    action: openDialog({ dialog: DeliveryCommentsDialog, parameter: { deliveryKey: delivery } }),
  }),
];
