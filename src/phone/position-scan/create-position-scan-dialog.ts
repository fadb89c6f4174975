import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  beginOfflineWork,
  observeOfflineSwitch,
  offlineHeader,
  offlineSwitch,
} from "#library/tools/offline-switch.ts";
import { positionScanDirectionButtons } from "#library/yard/direction-buttons.ts";
import { letSlotFollow } from "#library/yard/slot-input.ts";
import {
  bound,
  button,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  lazyDialog,
  observe,
  openDialog,
  requestModel,
  row,
  setDialogValue,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type {
  Position,
  PositionScanDirection,
  PositionScanInformation,
} from "#services/master-data/positions.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { PositionScanDialog } from "../openers.ts";
import { scanCreator } from "./create-scan.ts";
import { withPositionScanOfflineSession } from "./offline-scan.ts";
import { slotInput, tellBehindMaximum } from "./slot-input.ts";
import { beginsBehind, noMaximum } from "./slots.ts";

const PositionScanWithDamageDialog = lazyDialog(
  async () => (await import("./position-scan-with-damage-dialog.ts")).PositionScanWithDamageDialog,
);

interface CreatePositionScanValues extends CreatingValues {
  positions?: Position[];
  selectedDirection: PositionScanDirection;
  selectedBlock?: Position | null;
  selectedStart?: Position | null;
  startSlot?: number | null;
  selectedEnd?: Position | null;
  maxSlot?: number | null;
}
export interface CreatePositionScanParameters {
  withDamage?: boolean;
  /** The scan covers whole blocks: its order exists, and its lanes are known. */
  isMultipleBlockSelectionEnabled?: boolean;
  positionScanInfo?: PositionScanInformation;
  order?: string;
  selectedBlocks?: Position[];
}

/** Which lanes are walked, and how: then the scan begins. */
export function CreatePositionScanDialog(
  values: DialogValues<CreatePositionScanValues>,
  {
    withDamage,
    isMultipleBlockSelectionEnabled: hasBlocks,
    positionScanInfo,
    order,
    selectedBlocks,
  }: CreatePositionScanParameters,
): DialogView {
  const { selectedDirection, selectedBlock, selectedStart, startSlot, selectedEnd, maxSlot } =
    values;
  const staysInBlock = featureFlagModel(FeatureFlag.OFFLINEPOSITIONSCANANDDAMAGECAPTURE);
  values.positions = requestModel(MasterDataApi.getLanePositions({}));
  selectedDirection.value = "UP";
  observeOfflineSwitch();
  const endOfflineWork = hasBlocks && beginOfflineWork();

  // A lane that is no longer offered would still be scanned.
  observe([selectedBlock], () => setDialogValue(selectedStart, undefined));
  observe(
    [selectedStart, selectedEnd, staysInBlock],
    (start, end, isInBlock) =>
      (hasBlocks || isInBlock) &&
      end &&
      start?.master !== end.master &&
      setDialogValue(selectedEnd, undefined),
  );
  letSlotFollow(selectedStart.member("code"), startSlot);
  const startLanes = bound([values.positions, selectedBlock], (all, block) =>
    hasBlocks ? all?.filter(({ master }) => master === block?.code) : all,
  );
  const endLanes = bound([startLanes, selectedStart, staysInBlock], (offered, start, isInBlock) =>
    isInBlock && !hasBlocks ? offered?.filter(({ master }) => master === start?.master) : offered,
  );

  const createScan = scanCreator();
  const isBehind = bound([maxSlot, startSlot, selectedDirection], beginsBehind);
  const startPositionScanAction = callbackAction(() => {
    const startPosition = selectedStart.value;
    const direction = selectedDirection.value;
    if (!startPosition) return;
    if (isBehind.value) return tellBehindMaximum(isBehind);
    const wanted = {
      direction,
      startPosition,
      startSlot: startSlot.value,
      maxSlot: maxSlot.value ?? noMaximum,
    };
    if (hasBlocks && order && positionScanInfo) {
      const { lanes = [] } = positionScanInfo;
      const lane = lanes.findIndex((one) => one.lane === startPosition.code);
      return openDialog({
        dialog: PositionScanWithDamageDialog,
        transition: "root",
        parameter: {
          ...wanted,
          positionScanInfo,
          order,
          currentLane: lane < 0 ? undefined : lane,
          isMultipleBlockSelectionEnabled: true,
          selectedBlocks,
        },
      });
    }
    const range = { start: startPosition.code, end: selectedEnd.value?.code };
    return createScan({ ...range, direction }, { maxSlot: wanted.maxSlot }, (scan) => {
      const parameter = { ...wanted, ...scan };
      return withDamage
        ? withPositionScanOfflineSession(
            range,
            openDialog({ dialog: PositionScanWithDamageDialog, transition: "root", parameter }),
          )
        : openDialog({ dialog: PositionScanDialog, transition: "root", parameter });
    });
  });

  const lane = { title: codeOf, description: "name" } as const;
  return dialogView({
    id: "create-position-scan",
    reads: [whileMissing(values.positions)],
    readonly: values.unanswered,
    onClosed: () => endOfflineWork,
    header: {
      title: `zib.dialog.createPositionScan${withDamage ? "WithDamage" : ""}.title`,
    },
    content: [
      ...(hasBlocks
        ? [
            offlineHeader(),
            offlineSwitch(),
            catalogueSelect<Position>({
              ...lane,
              id: "select-blocks",
              label: "zib.select-blocks",
              items: selectedBlocks,
              data: selectedBlock,
            }),
          ]
        : []),
      catalogueSelect<Position>({
        ...lane,
        id: "start-position",
        label: "zib.startPosition",
        items: startLanes,
        data: selectedStart,
        required: true,
      }),
      slotInput("start-slot", startSlot),
      catalogueSelect<Position>({
        ...lane,
        id: "endposition",
        label: "zib.endPosition",
        items: endLanes,
        data: selectedEnd,
      }),
      slotInput("max-slot", maxSlot),
      positionScanDirectionButtons({ data: selectedDirection }),
    ],
    footer: row({
      justify: "center",
      padded: false,
      content: button(
        creatingButton(values, {
          id: "start-position-scan",
          label: withDamage ? "zib.startPositionScanWithDamage" : "zib.startPositionScan",
          primary: true,
          isEnabled: bound([selectedStart, selectedDirection], (start, way) => start && way),
          useDialogValidation: true,
          create: startPositionScanAction,
        }),
      ),
    }),
  });
}
const codeOf = ({ code }: Position) => code;
