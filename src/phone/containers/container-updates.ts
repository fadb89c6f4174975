// The same is done with many containers: they are scanned into a list, and one press sends a command for each.
import { refuseScan } from "#library/commands.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  type Action,
  actionBar,
  type BackendRequest,
  bound,
  type Control,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  type Failure,
  list,
  listItem,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
  textLabel,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { destinationCodeOf } from "../parcels/parcel.ts";

interface ContainerUpdateValues {
  containerScan?: string | null;
  /** In the order of scanning. After a run, those that were refused. */
  containerList: HandlingUnit[];
  positions?: Position[];
  selectedPosition?: Position | null;
  positionValidation?: boolean;
}
type Values = DialogValues<ContainerUpdateValues>;

interface ContainerUpdate {
  /** In the ids, and in most texts. */
  name: string;
  /** In the texts of scan and list. */
  word: string;
  /** What each container shows beside its key. */
  place?: (container: HandlingUnit) => string | undefined;
  /** Above the key. */
  identifier?: (container: HandlingUnit) => string | undefined;
  /** Why a container can't be taken, beside what holds for all. */
  refuses?: (container: HandlingUnit) => string | false | undefined;
  /** Where to, if it has to be said. */
  target?: { id: string; label: string; useCase?: "CLEARING" };
  /** `code` is that of the chosen position. */
  request: (container: HandlingUnit, code: string) => BackendRequest<unknown>;
}

const positionCodeOf = ({ position }: HandlingUnit) => position?.code;
const change = ({ key }: HandlingUnit, handlingUnit: Partial<HandlingUnit>) =>
  HandlingUnitApi.updateHandlingUnit({ key, request: { handlingUnit } });
const moveTo = (container: HandlingUnit, code: string) => change(container, { position: { code } });

export const UpdateContainerDestinationDialog = containerUpdateDialog({
  name: "destination",
  word: "destination",
  target: {
    id: "destination",
    label: "zib.update-container-destination.dialog.select-destination.label",
  },
  request: (container, code) => change(container, { finalDestination: { code } }),
});

export const UpdateContainerPositionDialog = containerUpdateDialog({
  name: "position",
  word: "position",
  place: positionCodeOf,
  refuses: ({ parentHandlingUnit }) => parentHandlingUnit && "zib.update-container.toast.hasParent",
  target: { id: "position", label: "zib.update-container-position.dialog.select-position.label" },
  request: moveTo,
});

export const UpdateContainerReportClearingDialog = containerUpdateDialog({
  name: "report-clearing",
  word: "clearing",
  target: {
    id: "clearing-position",
    label: "zib.update-container-clearing-position.dialog.select-clearing-position.label",
    useCase: "CLEARING",
  },
  request: moveTo,
});

export const UpdateContainerCreateOrderDialog = containerUpdateDialog({
  name: "create-order",
  word: "createorder",
  identifier: positionCodeOf,
  request: ({ key }) => ResourceApi.createOrder({ orderCreateRequest: { handlingUnit: key } }),
});

function containerUpdateDialog(update: ContainerUpdate) {
  const { name, target } = update;
  return (values: Values): DialogView => {
    const { containerList, positionValidation } = values;
    containerList.value = [];
    if (target)
      values.positions = requestModel(MasterDataApi.getAllPositions({ useCase: target.useCase }));
    return dialogView({
      id: `update-container-${name}-dialog`,
      header: { title: `zib.update-container-${name}.dialog.title` },
      reads: [whileMissing(values.positions)],
      content: [
        containerScan(update, values),
        ...scannedContainers(update, values),
        ...(target ? targetChoice(target, values) : []),
      ],
      footer: actionBar({
        id: `update-container-${name}-actionbar`,
        actions: [
          {
            id: `update-container-${name}`,
            label: `zib.update-container-${name}.dialog.save.button`,
            primary: true,
            isEnabled: bound(
              [containerList, positionValidation],
              (containers, hasTarget) => containers.length > 0 && (!target || hasTarget),
            ),
            action: runContainerUpdates(update, values),
          },
        ],
      }),
    });
  };
}

// ---- Which containers

const containerScan = (
  { word, refuses }: ContainerUpdate,
  { containerScan: code, containerList }: Values,
): Control => {
  const take = (container: HandlingUnit | null): Action => {
    if (!container?.key) return refuseScan("zib.update-container.toast.notAvailable");
    const listed = containerList.value;
    if (listed.some(({ key }) => key === container.key))
      return refuseScan("zib.update-container.toast.alreadyScanned");
    const refusal = refuses?.(container);
    return refusal ? refuseScan(refusal) : setDialogValue(containerList, [...listed, container]);
  };
  return scanInput({
    id: "update-container-scan",
    label: `zib.update-container-${word}.dialog.scan.label`,
    instruction: `zib.update-container-${word}.dialog.scan.instruction`,
    data: code,
    fillsList: true,
    inTurn: true,
    keepFocus: true,
    action: callbackAction(() => {
      const key = code.value;
      return (
        key && runRequest({ request: HandlingUnitApi.getHandlingUnit({ key }), onSuccess: take })
      );
    }),
  });
};

/** Why the last command for it has failed. */
const errorHint = "ERROR_HINT";
const hintOf = ({ additionalData }: HandlingUnit) =>
  additionalData?.find(({ key }) => key === errorHint)?.value;
const withHint = (container: HandlingUnit, { message }: Failure): HandlingUnit => {
  const others = container.additionalData?.filter(({ key }) => key !== errorHint) ?? [];
  const hint = message ? [{ key: errorHint, value: message }] : [];
  return { ...container, additionalData: [...others, ...hint] };
};

const scannedContainers = (
  { word, place = destinationCodeOf, identifier }: ContainerUpdate,
  { containerList }: Values,
): Control[] => {
  const hidden = bound([containerList], (containers) => !containers.length);
  return [
    textLabel({
      id: "update-container-list-header",
      text: `zib.update-container-${word}.dialog.list.header`,
      count: bound([containerList], (containers) => containers.length),
      hidden,
    }),
    list({
      id: "container-list",
      data: containerList,
      hidden,
      listItem: (container) =>
        listItem({
          id: "container",
          identifier: identifier?.(container),
          title: container.key,
          subTitle: hintOf(container),
          shortText: place(container),
          highlightColor: hintOf(container) ? "error" : undefined,
        }),
    }),
  ];
};

// ---- Where to

const targetChoice = (
  { id, label }: NonNullable<ContainerUpdate["target"]>,
  { positions, selectedPosition, positionValidation }: Values,
): Control[] => [
  textLabel({ id: `update-container-${id}-header`, text: "" }),
  catalogueSelect<Position>({
    id: `update-container-select-${id}`,
    label,
    items: positions,
    title: ({ code }) => code,
    data: selectedPosition,
    required: true,
    isValid: positionValidation,
  }),
];

// ---- All of them

/** One command after the other, whatever becomes of the one before. Those that are refused stay, with the reason. */
const runContainerUpdates = (
  { name, target, request }: ContainerUpdate,
  { containerList, selectedPosition }: Values,
): Action =>
  callbackAction(() => {
    const code = selectedPosition.value?.code ?? "";
    /** The next run needs a choice of its own. */
    const settle = (change: (containers: HandlingUnit[]) => HandlingUnit[]) =>
      does(() => {
        containerList.value = change(containerList.value);
        selectedPosition.value = undefined;
      });
    const runs = containerList.value.map((container) => {
      const isOther = ({ key }: HandlingUnit) => key !== container.key;
      return runRequest({
        request: request(container, code),
        isBuiltOn: !target, // no look at this list tells whether the order is there
        onSuccess: () => settle((containers) => containers.filter(isOther)),
        onError: (failure) =>
          settle((containers) =>
            containers.map((one) => (isOther(one) ? one : withHint(one, failure))),
          ),
      });
    });
    // One that was still being looked up at the press has not gone along.
    const tellOutcome = callbackAction(() =>
      showToast(
        containerList.value.length
          ? { message: `zib.update-container-${name}.dialog.toast.error`, type: "ERROR" }
          : { message: `zib.update-container-${name}.dialog.toast.success` },
      ),
    );
    return [...runs, tellOutcome];
  });
