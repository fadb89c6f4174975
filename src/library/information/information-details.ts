// One page for each kind of thing that a code stands for: where it is, where it goes, what is in it and what it is in.
import {
  type Action,
  actionBar,
  type ButtonOptions,
  bound,
  type Control,
  type DataModel,
  type Dialog,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  jointLoad,
  list,
  listItem,
  openDialog,
  outputField,
  playFeedback,
  type Readable,
  requestModel,
  textLabel,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { InformationObjectType } from "#services/resources/resource-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { AdditionalDataAnswer } from "#services/units/unit-requests.ts";
import { additionalDataControls } from "../additional-data.ts";
import { displayNameOf, formatPosition } from "../formatters.ts";
import { printLoadingList } from "../parcels/loading-list.ts";
import { unitsAt } from "../yard/unit-search.ts";

interface Scanned {
  /** What was scanned, or the key of a unit in a list. */
  barcode: string;
}
type Unit = HandlingUnit | null | undefined;
type UnitKind = "packet" | "container" | "shuttle";

const targetOf = (unit: Unit) => displayNameOf(unit?.finalDestination ?? unit?.nextPosition);
const contentsOf = (unit: Unit) => unit?.linkedHandlingUnits ?? [];

const knownUnit = (key: string) => requestModel(HandlingUnitApi.getHandlingUnit({ key }));

/** Of a unit that can hold others, or be held. The code stands there until its name has come. */
const unitPage = (
  kind: UnitKind,
  unit: DataModel<Unit>,
  { barcode }: Scanned,
  { more, footer }: { more: Control[]; footer?: Control },
): DialogView =>
  dialogView({
    id: `information-${kind}-detail-dialog`,
    header: {
      title: `zib.information-${kind}-detail.dialog.title`,
      ribbon: bound([unit], (known) => ({
        title: displayNameOf(known) || barcode,
        description: formatPosition(known),
        color: "dark-turquoise" as const,
      })),
    },
    content: bound([unit, jointLoad(unit)], (known, load) =>
      !known && !load
        ? emptyState({ title: "zib.select-information-scan.toast.notAvailable" })
        : [
            outputField({
              id: `current-${kind}-target`,
              label: `zib.information-${kind}-detail.dialog.current-${kind}-target.label`,
              value: known && (targetOf(known) || "-"),
            }),
            ...more,
          ],
    ),
    footer,
    reads: [unit],
  });

const unitsInside = (
  kind: "container" | "position" | "shuttle",
  units: Readable<readonly HandlingUnit[] | undefined>,
  dialog: Dialog<Scanned>,
): Control[] => [
  textLabel({
    id: "linkedpackage-list-header",
    text: `zib.information-${kind}-detail.dialog.linkedPackageList.header.label`,
    count: bound([units], (all) => all?.length ?? 0),
  }),
  list<HandlingUnit>({
    id: "linkedpackage-list",
    data: units,
    noDataInfo: {},
    listItem: (unit) =>
      listItem({
        id: "linkedpackage",
        title: unit.key,
        shortText: targetOf(unit),
        action: openDialog({ dialog, parameter: { barcode: unit.key } }),
      }),
  }),
];

const printListButton = (unit: DataModel<Unit>, { barcode }: Scanned): ButtonOptions => ({
  id: "information-container-detail-printlist",
  label: "zib.information-container-detail.dialog.printlist.button",
  primary: true,
  isEnabled: bound([unit], (known) => contentsOf(known).length > 0),
  disabledDescription: "bxl.noData",
  action: printLoadingList(barcode),
});

export function InformationPacketDetailDialog(
  values: DialogValues<{ currentPacket?: Unit }>,
  scanned: Scanned,
): DialogView {
  const { currentPacket } = values;
  values.currentPacket = knownUnit(scanned.barcode);
  return unitPage("packet", currentPacket, scanned, {
    more: [
      outputField({
        id: "current-packet-parent",
        label: "zib.information-packet-detail.dialog.current-packet-parent.label",
        value: bound(
          [currentPacket],
          (packet) => packet && (packet.parentHandlingUnit?.key ?? "-"),
        ),
      }),
    ],
  });
}

export function InformationContainerDetailDialog(
  values: DialogValues<{ currentContainer?: Unit }>,
  scanned: Scanned,
): DialogView {
  const { currentContainer } = values;
  values.currentContainer = knownUnit(scanned.barcode);
  return unitPage("container", currentContainer, scanned, {
    more: unitsInside(
      "container",
      bound([currentContainer], contentsOf),
      InformationPacketDetailDialog,
    ),
    footer: actionBar({
      id: "information-container-detail-actionbar",
      actions: [printListButton(currentContainer, scanned)],
    }),
  });
}

export function InformationShuttleDetailDialog(
  values: DialogValues<{ currentShuttle?: Unit }>,
  scanned: Scanned,
): DialogView {
  const { currentShuttle } = values;
  values.currentShuttle = knownUnit(scanned.barcode);
  return unitPage("shuttle", currentShuttle, scanned, {
    more: unitsInside(
      "shuttle",
      bound([currentShuttle], contentsOf),
      InformationContainerDetailDialog,
    ),
    footer: actionBar({
      id: "information-shuttle-detail-actionbar",
      actions: [printListButton(currentShuttle, scanned)],
    }),
  });
}

interface PositionValues {
  positions?: Position[];
  units?: HandlingUnit[];
}
export function InformationPositionDetailDialog(
  values: DialogValues<PositionValues>,
  { barcode }: Scanned,
): DialogView {
  const { positions, units } = values;
  values.positions = requestModel(MasterDataApi.getAllPositions({}));
  values.units = unitsAt(barcode);
  return dialogView({
    id: "information-position-detail-dialog",
    header: {
      title: "zib.information-position-detail.dialog.title",
      ribbon: bound([positions], (all) => ({
        title: barcode,
        description: all?.find(({ code }) => code === barcode)?.name,
        color: "dark-turquoise" as const,
      })),
    },
    content: unitsInside("position", units, InformationContainerDetailDialog),
    reads: [units, whileMissing(positions)],
  });
}

export function InformationGenericDetailDialog(
  values: DialogValues<{ additionalData?: AdditionalDataAnswer }>,
  { barcode }: Scanned,
): DialogView {
  const { additionalData } = values;
  values.additionalData = requestModel(
    HandlingUnitApi.getAdditionalData({ key: barcode, useCase: "INFORMATION" }),
  );
  return dialogView({
    id: "information-generic-detail-dialog",
    header: {
      title: "zib.information-generic-detail.dialog.title",
      ribbon: { title: barcode, color: "dark-turquoise" },
    },
    reads: [additionalData],
    content: bound([additionalData], (answer) =>
      additionalDataControls(values, answer?.additionalData, true),
    ),
  });
}

export const tellNotAvailable: Action = playFeedback({
  sound: "ERROR",
  userFeedback: { message: "zib.select-information-scan.toast.notAvailable", type: "ERROR" },
});

/** The backend may name kinds that have no page. */
const pages = new Map<InformationObjectType, Dialog<Scanned>>([
  ["PACKET", InformationPacketDetailDialog],
  ["CONTAINER", InformationContainerDetailDialog],
  ["SHUTTLE", InformationShuttleDetailDialog],
  ["POSITION", InformationPositionDetailDialog],
  ["GENERIC", InformationGenericDetailDialog],
]);
export function openInformationObjectDetail(barcode: string, type: InformationObjectType): Action {
  const dialog = pages.get(type);
  return dialog ? openDialog({ dialog, parameter: { barcode } }) : tellNotAvailable;
}
