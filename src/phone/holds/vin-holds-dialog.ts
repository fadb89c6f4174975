import { displayVin, formatDisplayName } from "#library/formatters.ts";
import {
  type HoldsAnswer,
  type HoldsModel,
  holdsOf,
  isReleasable,
  openHolds,
  releaseWithOneCode,
} from "#library/yard/holds.ts";
import {
  actionBar,
  type ButtonOptions,
  bound,
  callbackAction,
  closePopover,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  type ListOptions,
  list,
  listItem,
  observe,
  openDialog,
  openPopover,
  outputField,
  type PopoverView,
  popoverView,
  readAgain,
  reportFailure,
  requestModel,
  roleAccessItemsModel,
  showToast,
  textInput,
  textLabel,
} from "#platform";
import type { HandlingUnit, Hold } from "#services/units/handling-units.ts";
import { CreateHoldDialog } from "./create-hold-dialog.ts";

interface VinHoldsValues {
  selectedHandlingUnit: HandlingUnit;
  holds?: HoldsAnswer;
  /** Ticked. */
  selectedItems?: Hold[];
}
type Values = DialogValues<VinHoldsValues>;

/** All holds of one vehicle: to be read, released, and placed. */
export function VinHoldsDialog(
  values: Values,
  { handlingUnit }: { handlingUnit: HandlingUnit },
): DialogView {
  values.selectedHandlingUnit.value = handlingUnit;
  values.holds = requestModel(holdsOf(handlingUnit));
  const rights = roleAccessItemsModel();
  const open = (isMeant: (hold: Hold) => boolean) =>
    bound([values.holds], (answer) => answer && openHolds(answer.holds).filter(isMeant));
  const unreleasable = open((hold) => !isReleasable(hold));
  const holdList = (options: Pick<ListOptions<Hold>, "id" | "data"> & Partial<ListOptions<Hold>>) =>
    list<Hold>({
      listItem: ({ type }) => listItem({ id: "hold", title: formatDisplayName(type) }),
      ...options,
    });
  return dialogView({
    id: "vin-details-holds-dialog",
    header: { title: "zib.holds", subTitle: displayVin(handlingUnit) },
    reads: [values.holds],
    content: [
      textLabel({ id: "unreleased holds", text: "zib.unreleased" }),
      holdList({
        id: "hold-list-unreleased",
        data: open(isReleasable),
        noDataInfo: {},
        selectable: bound([rights], (items) => hasAccessRight(items, "ZIB.ALLOW_RELEASE_HOLDS")),
        selectedItems: values.selectedItems,
      }),
      outputField({
        id: "unreleasable holds",
        label: "",
        value: "zib.notreleasable",
        // Above nothing it would speak of the holds before it.
        hidden: bound([unreleasable], (holds) => !holds?.length),
      }),
      holdList({ id: "hold-list-unreleasable", data: unreleasable, noDataInfo: {} }),
      textLabel({ id: "released holds", text: "zib.released" }),
      holdList({
        id: "hold-list-released",
        data: bound([values.holds], (answer) => answer?.holds?.filter(({ released }) => released)),
      }),
    ],
    footer: actionBar({
      id: "footer-actions",
      actions: bound([rights], (items) => [
        hasAccessRight(items, "ZIB.CREATE_HOLDS") && {
          id: "create-hold",
          label: "zib.holds.create-hold",
          action: openDialog({ dialog: CreateHoldDialog, parameter: { handlingUnit } }),
        },
        hasAccessRight(items, "ZIB.ALLOW_RELEASE_HOLDS") && releaseHoldAction(values),
      ]),
    }),
  });
}

const releaseHoldAction = ({
  selectedHandlingUnit,
  selectedItems,
  holds,
}: Values): ButtonOptions => ({
  id: "release-hold",
  label: "zib.holds.release-hold",
  primary: true,
  isEnabled: bound([selectedItems], (ticked) => openHolds(ticked).some(isReleasable)),
  action: conditionalAction([selectedHandlingUnit, selectedItems], (handlingUnit, ticked) =>
    openPopover({
      popover: ConfirmationCodePopover,
      parameters: { handlingUnit, selectedItems: ticked ?? [], holds },
      onError: showToast({ message: "popover cancelled", type: "ERROR" }),
    }),
  ),
});

/** One code for all holds that were ticked. After a refusal it stays open for another code. */
function ConfirmationCodePopover(
  { confirmation }: DialogValues<{ confirmation?: string }>,
  {
    handlingUnit,
    selectedItems,
    holds,
  }: { handlingUnit: HandlingUnit; selectedItems: readonly Hold[]; holds: HoldsModel },
): PopoverView {
  const left = () => {
    const open = openHolds(holds.value?.holds);
    return selectedItems.filter(({ key }) => open.some((hold) => hold.key === key));
  };
  // A colleague may have released them.
  observe([holds], () => !left().length && closePopover());
  const release = callbackAction(() =>
    releaseWithOneCode(left(), {
      unit: handlingUnit,
      holds,
      confirmationCode: confirmation.value,
      onReleased: showToast({
        message: "zib.release-hold-dialog.release-holds.toast.success.message",
      }),
      onRefused: (failure) => [reportFailure(failure), failure.unreachable && readAgain],
    }),
  );
  return popoverView({
    id: "confirmation-code-popover",
    header: {
      title: "zib.holds.release-hold.confirmation-code-title",
      description: "zib.holds.release-hold.confirmation-code-description",
    },
    content: textInput({
      id: "Confirmation-code",
      label: "zib.holds.release-hold.confirmation-code-text",
      data: confirmation,
      required: true,
    }),
    footer: actionBar({
      id: "popover-action",
      actions: [
        {
          id: "Confirm-Release",
          label: "zib.holds.release-hold.confirm-release",
          primary: true,
          isEnabled: confirmation,
          action: release,
        },
      ],
    }),
  });
}
