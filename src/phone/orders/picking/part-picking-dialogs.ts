// Parts are fetched from the storage into a bin. The backend keeps the list: it is read again after every step.
import { runCommand } from "#library/commands.ts";
import { formatDisplayName } from "#library/formatters.ts";
import {
  type Action,
  actionBar,
  actionListItem,
  answeredAsIs,
  type BackendRequest,
  bound,
  type Control,
  callbackAction,
  closeDialog,
  createWriteableCopy,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  numberInput,
  observe,
  openDialog,
  outputField,
  requestModel,
  returnToDialog,
  runRequest,
  select,
  setDialogValue,
  showToast,
  type TextSource,
  text,
  textLabel,
  whileMissing,
} from "#platform";
import type { GenericResult } from "#services/basics.ts";
import type { ContainerBin } from "#services/jobs/jobs.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import {
  type PartPickingItem,
  type PartPickingList,
  PartPickingListApi,
} from "#services/parts/part-picking-list-api.ts";

type Part = PartPickingItem["part"];
type Bin = ContainerBin | null | undefined;

interface PickingValues {
  pickingListResponse?: { partPickingList: PartPickingList };
  selectedContainerBin?: Bin;
  selectedUnpickedItems?: PartPickingItem[];
}
type Values = DialogValues<PickingValues>;

const nameOf = ({ name, partNumber }: Part) => name || partNumber;

export function partDescription(part: Part): TextSource {
  const { quantity, measurementUnitDisplayCode: unit, specificSerialNumber, serialNumber } = part;
  if (specificSerialNumber)
    return text("zib.part-picking-list.numbered-part.description", nameOf(part), serialNumber);
  return unit
    ? text("zib.part-picking-list.bulk-part-with-unit.description", nameOf(part), quantity, unit)
    : text("zib.part-picking-list.bulk-part.description", nameOf(part), quantity);
}

export function PartPickingListDialog(values: Values, { key }: { key: string }): DialogView {
  const { pickingListResponse: response } = values;
  values.pickingListResponse = requestModel(PartPickingListApi.getPartPickingList({ key }));
  const partPickingList = listIn(values);
  values.selectedContainerBin = createWriteableCopy(partPickingList.member("containerBinToSet"));
  askForBin(values);
  return dialogView({
    id: "part-picking-list",
    reads: [response],
    header: {
      title: bound([partPickingList], (parts) => parts && formatDisplayName(parts)),
      subTitle: bound([values.selectedContainerBin], (bin) => bin && formatDisplayName(bin)),
      contextMenu: bound([partPickingList], (parts) => ({
        actions: [
          {
            id: "change-container-bin",
            label: "zib.change-container-bin.label",
            isEnabled: !!parts?.couldSetContainerBin,
            action: changeBin(values),
          },
          {
            id: "postpone-action",
            label: "zib.part-picking-list.postpone-action.label",
            isEnabled: !!parts && !itemsOf(parts).picked.length,
            action: command(
              PartPickingListApi.postponePartPickingList({ key, request: {} }),
              leave("zib.part-picking-list.postpone-action.success.message"),
            ),
          },
        ],
      })),
    },
    content: partPickingListContent(values, key),
    footer: bound([partPickingList], (parts) => partPickingActionBar(values, key, itemsOf(parts))),
  });
}

const listIn = ({ pickingListResponse }: Values) => pickingListResponse.member("partPickingList");

const command = (request: BackendRequest<GenericResult>, steps?: Action): Action =>
  runCommand({
    request: answeredAsIs(request),
    refused: "notSuccess",
    steps,
  });
const leave = (message: string): Action => [showToast({ message }), returnToDialog()];

const changeBin = (values: Values) =>
  callbackAction(() => {
    const listKey = listIn(values).value?.key;
    return (
      listKey &&
      openDialog({
        dialog: ChangeContainerBinModal,
        transition: "modal",
        parameter: { listKey, containerBin: values.selectedContainerBin },
      })
    );
  });
/** Once it is known that the parts have no bin yet. */
function askForBin(values: Values) {
  let isKnown = false;
  observe([values.pickingListResponse], (answer) => {
    if (isKnown || !answer) return;
    isKnown = true;
    const { containerBinToSet, couldSetContainerBin } = answer.partPickingList;
    return !containerBinToSet && couldSetContainerBin !== false && changeBin(values);
  });
}

function partPickingActionBar(
  values: Values,
  key: string,
  { unpicked, picked }: ReturnType<typeof itemsOf>,
): Control {
  const { selectedUnpickedItems: selected } = values;
  const isDone = picked.length > 0 && unpicked.every(({ status }) => status === "MISSING");
  return actionBar({
    id: "action-bar",
    actions: [
      {
        id: "pick-action",
        label: "zib.part-picking-list.pick-action.label",
        primary: !isDone,
        isEnabled: bound([selected], (items) => !!items?.length),
        action: callbackAction(() => {
          const items = selected.value ?? [];
          return command(PartPickingListApi.pickPartPickingItems({ key, request: { items } }));
        }),
      },
      {
        id: "complete-action",
        label: "zib.part-picking-list.complete-action.label",
        primary: isDone,
        isEnabled: isDone,
        action: command(
          PartPickingListApi.completePartPickingList({ key, request: {} }),
          leave(
            unpicked.length
              ? "zib.part-picking-list.partially-complete-action.success.message"
              : "zib.part-picking-list.complete-action.success.message",
          ),
        ),
      },
    ],
  });
}

function partPickingListContent(values: Values, key: string): Control[] {
  const part = (which: "unpicked" | "picked") =>
    bound([listIn(values)], (parts) => parts && itemsOf(parts)[which]);
  const header = (which: "unpicked" | "picked") =>
    textLabel({
      id: `${which}-list-header`,
      text: `zib.part-picking-list.${which}-list.title`,
      count: bound([listIn(values)], (parts) => parts && String(itemsOf(parts)[which].length)),
    });
  return [
    header("unpicked"),
    list<PartPickingItem>({
      id: "unpicked-list",
      data: part("unpicked"),
      noDataInfo: {},
      selectable: true,
      selectedItems: values.selectedUnpickedItems,
      selectInfo: { of: ({ status }) => ({ selectable: status === "IN_STORAGE" }) },
      listItem: (item, index) => unpickedRow(item, index, reportStock(key, item)),
    }),
    header("picked"),
    list<PartPickingItem>({
      id: "picked-list",
      data: part("picked"),
      noDataInfo: {},
      listItem: (item, index) => {
        const request = { items: [item] };
        const putBack = PartPickingListApi.returnPartPickingItems({ key, request });
        return pickedRow(item, index, command(putBack));
      },
    }),
  ];
}

/** In the order of the list. */
function itemsOf(partPickingList: PartPickingList | undefined) {
  const items = partPickingList?.items ?? [];
  return {
    unpicked: items.filter(({ status }) => status === "IN_STORAGE" || status === "MISSING"),
    picked: items.filter(({ status }) => status === "PICKED"),
  };
}

function unpickedRow(item: PartPickingItem, index: number, reportStock: Action): Control {
  const { status, part, pickupPosition } = item;
  const isThere = status === "IN_STORAGE";
  const report = isThere ? "part-missing-action" : "part-available-action";
  return listItem({
    id: `unpicked-item-${index}`,
    title: partDescription(part),
    subTitle: part.partNumber,
    shortText: formatDisplayName(pickupPosition),
    tags: [
      {
        id: `unpicked-item-badge-${index}`,
        value: `zib.part-picking-status.${status}.name`,
        color: isThere ? "neutral" : "error",
      },
    ],
    contextMenu: {
      title: partDescription(part),
      actions: [
        {
          id: `part-missing-${index}`,
          label: `zib.part-picking-list.unpicked-list.context-menu.${report}.label`,
          action: reportStock,
        },
      ],
    },
  });
}

const pickedRow = (
  { part, pickupPosition }: PartPickingItem,
  index: number,
  putBack: Action,
): Control =>
  actionListItem({
    id: `picked-item-${index}`,
    title: partDescription(part),
    identifier: formatDisplayName(pickupPosition),
    actions: [
      {
        id: "trash",
        label: "zib.part-picking-list.put-back.label",
        icon: { id: "trash-icon", glyph: "remove" },
        destructive: true,
        action: putBack,
      },
    ],
  });

// ---- What is in the storage

const reportStock = (key: string, item: PartPickingItem): Action =>
  openDialog({
    dialog: PartMissingModal,
    transition: "modal",
    parameter: {
      item,
      report: (reported) =>
        command(
          PartPickingListApi.pickPartPickingItems({ key, request: { items: [reported] } }),
          closeDialog(),
        ),
    },
  });

/** Tells how many there are: too few make a part missing, enough make it available again. */
function PartMissingModal(
  { quantity }: DialogValues<{ quantity?: number | null }>,
  { item, report }: { item: PartPickingItem; report: (reported: PartPickingItem) => Action },
): DialogView {
  const { part, pickupPosition } = item;
  const unit = part.measurementUnitDisplayCode;
  quantity.value = 0;
  return dialogView({
    id: "part-missing-modal",
    header: { title: "zib.part-missing-modal.header.title" },
    content: [
      outputField({
        id: "part-output",
        label: "zib.part-missing-modal.part-output.label",
        value: nameOf(part),
      }),
      outputField({
        id: "position-output",
        label: "zib.part-missing-modal.position-output.label",
        value: formatDisplayName(pickupPosition),
      }),
      outputField({
        id: "quantity-output",
        label: "zib.part-missing-modal.quantity-output.label",
        value: `${part.quantity} ${unit ?? "x"}`,
      }),
      textLabel({ id: "separator", text: "" }),
      numberInput({
        id: "quantity-input",
        label: unit ?? "zib.part-missing-modal.quantity-input.default-unit.label",
        instruction: "zib.part-missing-modal.quantity-input.instruction",
        data: quantity,
        decimals: 0,
        min: 0,
        required: true,
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "confirm-action",
          label: "zib.part-missing-modal.confirm-action.label",
          primary: true,
          isEnabled: bound([quantity], (found) => typeof found === "number" && found >= 0),
          action: callbackAction(() =>
            report({ ...item, reportedStockQuantity: quantity.value ?? 0 }),
          ),
        },
      ],
    }),
  });
}

// ---- The bin

/** What is chosen here shows in the list at once. */
function ChangeContainerBinModal(
  values: DialogValues<{
    listOfContainerBins?: { containerList: ContainerBin[] };
    selectedContainerBin?: Bin;
  }>,
  { listKey, containerBin }: { listKey: string; containerBin: DataModel<Bin> },
): DialogView {
  const { listOfContainerBins, selectedContainerBin: selected } = values;
  values.listOfContainerBins = requestModel(MasterDataApi.getAllContainerBins({}));
  selected.value = containerBin.value;
  const save = callbackAction(() => {
    const bin = selected.value;
    return runRequest({
      request: PartPickingListApi.setContainerBin({
        key: listKey,
        request: { containerKey: bin?.key },
      }),
      onSuccess: [
        setDialogValue(containerBin, bin && { key: bin.key, displayCode: bin.displayCode }),
        showToast({ message: "zib.container-saved.label" }),
        closeDialog(),
      ],
    });
  });
  return dialogView({
    id: "change-container-bin-modal",
    header: { title: "zib.change-container-bin.label" },
    reads: [whileMissing(listOfContainerBins)],
    content: select<ContainerBin>({
      id: "container-selection",
      label: "zib.container-selected.label",
      items: listOfContainerBins.member("containerList"),
      title: "displayCode",
      data: selected,
      search: true,
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "save-container-bin",
          label: "zib.save-container-bin.label",
          primary: true,
          action: save,
        },
      ],
    }),
  });
}
