import { displayNameOf } from "#library/formatters.ts";
import { whileThere } from "#library/one-of-a-list.ts";
import {
  type Action,
  actionBar,
  bound,
  type ContextMenu,
  callbackAction,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  globalValues,
  hasAccessRight,
  hiddenUnlessRight,
  listItem,
  type Nothing,
  observe,
  openDialog,
  openPopover,
  type RoleAccessItem,
  readAgain,
  reportFailure,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  type SortableGroup,
  type Step,
  setDialogValue,
  sortableList,
} from "#platform";
import {
  ReceiveTrainApi,
  type TrainVisit,
  type TrainWagon,
} from "#services/trains/receive-train-api.ts";
import { ScanVehiclesDialog } from "./scan-vehicles-dialog.ts";
import { CreateWagonDialog, EditWagonPopover } from "./wagon-forms.ts";

interface WagonOverviewValues {
  visit?: TrainVisit;
  /** The wagons in one group, as they are shown. */
  trainWagonListData?: SortableGroup<TrainWagon>[];
  /** The office's own order, when it was refused: it is not asked for the same again and again. */
  refusedOrder?: string;
}
type Values = DialogValues<WagonOverviewValues>;

/** The wagons as they stand in the train, before their vehicles are received. */
export function WagonOverviewDialog(
  values: Values,
  { visitKey }: { visitKey: string },
): DialogView {
  const { visit, trainWagonListData } = values;
  globalValues.globalReceivingVehicleStates.value = [];
  values.visit = requestModel(ReceiveTrainApi.getRTVisit({ visitKey }));
  whileThere(visit, visitKey);
  observe([visit], (train) => showWagons(values, train));
  observe([trainWagonListData], () => saveOrder(values, visitKey));
  const hasWagons = bound([trainWagonListData], (groups) => wagonsIn(groups).length > 0);
  return dialogView({
    id: "wagon-overview-dialog",
    header: { title: bound([visit], (train) => train?.displayCode) },
    reads: [visit],
    content: [
      sortableList<TrainWagon>({
        id: "train-wagons",
        hidden: bound([hasWagons], (has) => !has),
        data: trainWagonListData,
        listItem: (wagon) =>
          listItem({
            id: "wagon",
            identifier: String(wagon.sequenceInTrain),
            title: wagon.wagonNo,
            subTitle: displayNameOf(wagon.position),
            contextMenu: bound([roleAccessItemsModel()], (rights) =>
              wagonMenu(visitKey, wagon, rights),
            ),
          }),
      }),
      emptyState({
        id: "empty-state",
        hidden: bound([trainWagonListData, hasWagons], (groups, has) => !groups || has),
        title: "zib.receive-train.wagon-overview.empty-state",
      }),
    ],
    footer: actionBar({
      id: "footer",
      actions: [
        {
          id: "create-wagon",
          label: "zib.receive-train.create-wagon.dialog.title",
          hidden: hiddenUnlessRight("ZIB.YMT.RECEIVE_TRAIN.CREATE_WAGON"),
          action: conditionalAction(
            [visit],
            (train) =>
              train &&
              openDialog({
                dialog: CreateWagonDialog,
                transition: "modal",
                parameter: { visit: train },
              }),
          ),
        },
        {
          id: "begin-receiving",
          label: "zib.receive-train.wagon-overview.begin-receiving.button.label",
          primary: true,
          isEnabled: hasWagons,
          action: openDialog({ dialog: ScanVehiclesDialog, parameter: { visitKey } }),
        },
      ],
    }),
  });
}

// ---- Their order

const wagonsIn = (groups: readonly SortableGroup<TrainWagon>[] | undefined) =>
  groups?.flatMap(({ items }) => items) ?? [];

const showWagons = (
  { trainWagonListData }: Values,
  train: TrainVisit | null | undefined,
): Action | Nothing =>
  train &&
  setDialogValue(trainWagonListData, [
    {
      id: "wagons",
      title: "zib.receive-train.wagon-overview.wagon-list.header",
      items: inOfficeOrder(train),
    },
  ]);
const inOfficeOrder = ({ trainWagons = [] }: TrainVisit) =>
  trainWagons.toSorted((one, other) => one.sequenceInTrain - other.sequenceInTrain);
const numbersOf = (wagons: readonly TrainWagon[]) =>
  JSON.stringify(wagons.map(({ key, sequenceInTrain }) => [key, sequenceInTrain]));

/**
 * The office numbers the wagons as they stand here, also when it has left gaps itself. Nobody moves another one meanwhile:
 * it would be put back by the answer.
 */
const saveOrder = (values: Values, visitKey: string): Step =>
  callbackAction(() => {
    const { visit, trainWagonListData, refusedOrder } = values;
    const wagons = wagonsIn(trainWagonListData.value);
    if (wagons.every(({ sequenceInTrain }, index) => sequenceInTrain === index + 1)) return;
    if (numbersOf(wagons) === refusedOrder.value) return;
    return runRequest({
      request: ReceiveTrainApi.reorderWagons({
        visitKey,
        request: { wagonKeys: wagons.map(({ key }) => key) },
      }),
      blocking: true,
      onSuccess: readAgain,
      onError: (failure) => [
        setDialogValue(refusedOrder, visit.value && numbersOf(inOfficeOrder(visit.value))),
        showWagons(values, visit.value),
        reportFailure(failure),
        failure.unreachable && readAgain,
      ],
    });
  });

// ---- One of them

function wagonMenu(
  visitKey: string,
  wagon: TrainWagon,
  rights: readonly RoleAccessItem[] | undefined,
): ContextMenu | Nothing {
  const menu = "zib.receive-train.wagon-overview.context-menu.";
  const actions = [
    hasAccessRight(rights, "ZIB.YMT.RECEIVE_TRAIN.EDIT_WAGON") && {
      id: "edit-wagon",
      label: `${menu}edit-wagon`,
      action: openPopover({
        popover: EditWagonPopover,
        parameters: { visitKey, wagon },
      }),
    },
    hasAccessRight(rights, "ZIB.YMT.RECEIVE_TRAIN.DELETE_WAGON") && {
      id: "delete-wagon",
      label: `${menu}delete-wagon`,
      destructive: true,
      action: runRequest({
        request: ReceiveTrainApi.deleteWagon({ visitKey, wagonKey: wagon.key }),
        confirmation: {
          title: `${menu}delete-wagon.confirmation.title`,
          message: `${menu}delete-wagon.confirmation.message`,
          destructive: true,
        },
      }),
    },
  ];
  return actions.some(Boolean) && { title: wagon.wagonNo, actions };
}
