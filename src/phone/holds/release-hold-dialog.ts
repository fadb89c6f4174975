import { displayVin, formatDisplayName, formatMakeAndModel } from "#library/formatters.ts";
import {
  type HoldsAnswer,
  holdsOf,
  mayBeReleased,
  openHolds,
  releaseHold,
} from "#library/yard/holds.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  cancelPopover,
  card,
  closePopover,
  column,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  type Failure,
  featureFlagModel,
  hasAccessRight,
  list,
  listItem,
  observeActive,
  openPopover,
  type PopoverView,
  popoverView,
  type RoleAccessItem,
  readAgain,
  reportFailure,
  roleAccessItemsModel,
  scanInput,
  setDialogValue,
  showToast,
  textLabel,
  unlessAtWork,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, Hold } from "#services/units/handling-units.ts";
import { vehicleBlock } from "../vehicles/vehicle-block.ts";
import { vinInfoContextMenu } from "../vehicles/vin-info-menu.ts";

interface ReleaseHoldValues {
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
  holds?: HoldsAnswer;
  /** Ticked. */
  selectedHolds?: Hold[];
}
type Values = DialogValues<ReleaseHoldValues>;

/** Scan a vehicle, tick what may be released, and go on with the next one. */
export function ReleaseHoldDialog(values: Values): DialogView {
  const { scannedHandlingUnit, selectedHandlingUnit, holds, selectedHolds } = values;
  const rights = roleAccessItemsModel();
  // The list and the ticks of the vehicle before go first: they must not be released for this one.
  observeActive([selectedHandlingUnit], (unit) => [
    setDialogValue(selectedHolds, []),
    setDialogValue(holds, unit ? holdsOf(unit) : undefined),
  ]);
  return dialogView({
    id: "release-hold-dialog",
    reads: [holds],
    header: {
      title: "zib.release-hold-dialog.title",
      contextMenu: bound([selectedHandlingUnit, rights], (unit, items) => {
        const actions = unit ? vinInfoContextMenu(items, unit) : [];
        return actions.length > 0 && { title: displayVin(unit), actions };
      }),
    },
    content: [
      scanInput({
        id: "scan-vehicle",
        label: "zib.release-hold-dialog.scan.label",
        instruction: "zib.release-hold-dialog.scan.description",
        data: scannedHandlingUnit,
        keepFocus: true,
        found: [selectedHandlingUnit],
        action: scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsReleaseHold, values),
      }),
      column({
        hidden: bound([selectedHandlingUnit], (unit) => !unit),
        content: bound(
          [
            selectedHandlingUnit,
            rights,
            featureFlagModel("HOLDANDSTOCKCHECKADDITIONALVININFORMATION"),
          ],
          (unit, items, isWhole) =>
            unit ? [...vehicleInfo(unit, items, isWhole), ...holdLists(values, items)] : [],
        ),
      }),
    ],
    footer: actionBar({
      id: "release-hold-action-bar",
      actions: [
        {
          id: "release-hold",
          label: "zib.release-hold-dialog.release-hold.button.label",
          primary: true,
          isEnabled: bound([selectedHolds], (ticked) => !!ticked?.length),
          // The next vehicle is being looked up: these holds are not its own.
          action: unlessAtWork(
            conditionalAction(
              [selectedHandlingUnit, selectedHolds],
              (unit, ticked) => unit && releaseAll(values, unit, ticked ?? []),
            ),
          ),
        },
      ],
    }),
  });
}

const vehicleInfo = (
  unit: HandlingUnit,
  rights: readonly RoleAccessItem[],
  isWhole: boolean,
): Control[] => [
  textLabel({ id: "vehicle-info-label", text: "zib.release-hold-dialog.vehicle-info.label" }),
  ...(isWhole
    ? vehicleBlock(unit, isWhole)
    : [
        card({
          id: "vehicle-info",
          identifier: displayVin(unit),
          title: formatMakeAndModel(unit, rights),
          subTitle: unit.color,
        }),
      ]),
];

function holdLists({ holds, selectedHolds }: Values, rights: readonly RoleAccessItem[]): Control[] {
  const showsReleased = hasAccessRight(rights, "ZIB.WKD.RELEASE_HOLD.EXTENDED_VIEW");
  return [
    textLabel({
      id: "hold-list-label",
      text: showsReleased ? "zib.unreleased" : "zib.release-hold-dialog.hold-list.label",
    }),
    list<Hold>({
      id: "hold-list",
      data: bound([holds], (answer) => answer && openHolds(answer.holds).filter(mayBeReleased)),
      selectable: true,
      selectedItems: selectedHolds,
      listItem: ({ type, createdAt }) =>
        listItem({ id: "hold", title: formatDisplayName(type), subTitle: createdAt }),
    }),
    ...(showsReleased
      ? [
          textLabel({ id: "released-hold-list", text: "zib.released" }),
          list<Hold>({
            id: "hold-list",
            data: bound([holds], (answer) => answer?.holds?.filter(({ released }) => released)),
            listItem: ({ type, releasedAt }) =>
              listItem({
                id: "released-hold",
                title: formatDisplayName(type),
                subTitle: releasedAt,
              }),
          }),
        ]
      : []),
  ];
}

/** Each with a code of its own, if it wants one. All are tried, and one refusal is enough to say so in the end. */
function releaseAll({ holds }: Values, unit: HandlingUnit, ticked: readonly Hold[]): Action {
  let isReleased = false;
  let refusal: Failure | undefined;
  const release = (hold: Hold, confirmationCode?: string) =>
    releaseHold(hold, {
      unit,
      holds,
      confirmationCode,
      onReleased: does(() => {
        isReleased = true;
      }),
      onRefused: (failure) =>
        does(() => {
          refusal = failure;
        }),
    });
  return [
    ...ticked.map((hold) =>
      hold.type.confirmationCodeRequired
        ? openPopover({
            popover: NeedConfirmationCodePopover,
            parameters: { hold, release: (code) => release(hold, code) },
          })
        : release(hold),
    ),
    callbackAction(() => {
      if (refusal)
        return [
          reportFailure({
            ...refusal,
            message: refusal.message || "zib.release-hold-dialog.release-holds.toast.error.message",
          }),
          // An answer that was lost may have been a yes.
          refusal.unreachable && readAgain,
        ];
      return (
        isReleased &&
        showToast({ message: "zib.release-hold-dialog.release-holds.toast.success.message" })
      );
    }),
  ];
}

function NeedConfirmationCodePopover(
  { confirmationCode }: DialogValues<{ confirmationCode?: string }>,
  { hold, release }: { hold: Hold; release: (code: string | undefined) => Action },
): PopoverView {
  return popoverView({
    id: "need-confirmation-code",
    header: {
      title: "zib.release-hold-dialog.release-holds.confirmation-code.popover.title",
      description: hold.type.name,
    },
    content: scanInput({
      id: "confirmation-code",
      label: "zib.release-hold-dialog.release-holds.confirmation-code",
      data: confirmationCode,
      keepFocus: true,
      keepScannedValue: true,
    }),
    footer: actionBar({
      id: "confirm-position-actions",
      actions: [
        {
          id: "confirnationCode-popover-deny",
          label: "zib.release-hold-dialog.release-holds.confirmation-code.popover.deny",
          action: cancelPopover(),
        },
        {
          id: "confirnationCode-popover-confirm",
          label: "zib.release-hold-dialog.release-holds.confirmation-code.popover.confirm",
          primary: true,
          isEnabled: confirmationCode,
          action: [callbackAction(() => release(confirmationCode.value)), closePopover()],
        },
      ],
    }),
  });
}
