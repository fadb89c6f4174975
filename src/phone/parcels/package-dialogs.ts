// Parcels travel in containers: they are put in, and taken out again.
import { refuseFailedScan, refuseScan } from "#library/commands.ts";
import {
  type Action,
  actionBar,
  bound,
  callbackAction,
  closeDialog,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  hasAccessRight,
  hiddenUnlessRight,
  list,
  openDialog,
  outputField,
  playFeedback,
  readBeside,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  type Step,
  scanInput,
  showToast,
  textLabel,
  unlessAtWork,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { onceNumbered } from "./external-id.ts";
import { destinationCodeOf, hasEntry, hasOtherDestination, parcelRow } from "./parcel.ts";
import { prepareContainer } from "./prepare-container.ts";

type Text = string | null | undefined;

/** Some labels leave out how the backend's keys begin. */
const completeKey = (code: string) =>
  hasAccessRight(roleAccessItemsModel().value, "ZIB.ADD_OR_REMOVE_PACKAGE.USE_QEPHU_PREFIX")
    ? `QEPHU:${code}`
    : code;

/**
 * The way in for both dialogs: it reads the parcel afresh at each scan, so onFound decides on what
 * the backend knows now and not on a row listed earlier. An empty field sends no request.
 */
const findParcel = (scanned: DataModel<Text>, onFound: (parcel: HandlingUnit) => Action): Step =>
  callbackAction(() => {
    const code = scanned.value;
    return (
      code &&
      runRequest({
        request: HandlingUnitApi.getHandlingUnit({ key: completeKey(code) }),
        // A request may succeed and still bring no parcel. Without a key there is nothing to link
        // or unlink, so that counts as an unknown code.
        onSuccess: (parcel) =>
          parcel?.key
            ? onFound(parcel)
            : refuseScan("zib.add-package.dialog.toast.error.unknownPackage"),
        onError: refuseFailedScan,
      })
    );
  });

// ---- Into a container

export function SelectContainerDialog({
  containerScan,
}: DialogValues<{ containerScan?: Text }>): DialogView {
  return dialogView({
    id: "select-container-dialog",
    header: { title: "zib.select-container.dialog.title" },
    content: scanInput({
      id: "container-scan",
      label: "zib.select-container.dialog.container-scan.label",
      instruction: "zib.select-container.dialog.container-scan.instruction",
      data: containerScan,
      keepFocus: true,
      action: callbackAction(() => {
        // An empty field becomes "", for which prepareContainer sends nothing.
        const key = containerScan.value ?? "";
        return prepareContainer({
          key,
          request: { handlingUnit: { key } },
          unknown: "zib.select-container.dialog.container-scan.Error",
          // The key that the backend answered with leads on, not the scanned code. It is completed
          // here because the next dialog reads the container by it: with the prefix right, CON-2
          // becomes QEPHU:CON-2.
          onPrepared: (prepared) =>
            openDialog({
              dialog: AddPackageDialog,
              parameter: { containerKey: completeKey(prepared) },
            }),
        });
      }),
    }),
  });
}

interface AddPackageValues {
  currentContainer?: HandlingUnit | null;
  packageScan?: Text;
}

/**
 * Shows one container and links each scanned parcel to it. The dialog keeps no list of its own:
 * the rows, their count and their highlights all derive from currentContainer, so a linked parcel
 * appears only when the container has been read again. That is what readBeside is for in the steps
 * below.
 */
function AddPackageDialog(
  values: DialogValues<AddPackageValues>,
  { containerKey }: { containerKey: string },
): DialogView {
  const { currentContainer, packageScan } = values;
  // containerKey arrives completed. Passing it through completeKey once more would put the prefix
  // on twice.
  values.currentContainer = requestModel(HandlingUnitApi.getHandlingUnit({ key: containerKey }));
  // While there is no container the list is empty, and its count is 0.
  const parcels = bound([currentContainer], (container) => container?.linkedHandlingUnits ?? []);
  return dialogView({
    id: "add-package-dialog",
    header: { title: "zib.add-package.dialog.title" },
    reads: [currentContainer],
    content: [
      outputField({
        id: "currentcontainer-name",
        label: "zib.add-package.dialog.currentcontainer-name.label",
        value: currentContainer.member("key"),
      }),
      scanInput({
        id: "package-scan",
        label: "zib.add-package.dialog.package-scan.label",
        instruction: "zib.add-package.dialog.package-scan.instruction",
        data: packageScan,
        fillsList: true,
        inTurn: true,
        focus: true,
        keepFocus: true,
        action: conditionalAction([currentContainer], (container) =>
          container?.key
            ? findParcel(packageScan, (parcel) => addParcel(container, parcel))
            : refuseScan("zib.select-container.dialog.container-scan.Error"),
        ),
      }),
      textLabel({
        id: "linkedpackage-list-header",
        text: "zib.add-package.dialog.linkedPackageList.header.label",
        count: bound([parcels], (all) => all.length),
      }),
      list({
        id: "linkedpackage-list",
        data: parcels,
        noDataInfo: {},
        // The mark is bound to the container, not worked out once, so it follows a later read.
        // With a container for D1, a parcel for D2 is marked; with a container that has no
        // destination, none is.
        listItem: (parcel) =>
          parcelRow(parcel, {
            highlighted: bound([currentContainer], (container) =>
              hasOtherDestination(container, parcel),
            ),
            highlightColor: "dark-red",
          }),
      }),
    ],
    footer: actionBar({
      id: "add-package-dialog-actionbar",
      actions: [
        {
          id: "add-package-dialog-finish-button",
          label: "zib.add-package.dialog.finish.button.label",
          primary: true,
          hidden: hiddenUnlessRight("ZIB.ADD_OR_REMOVE_PACKAGE.SHOW_FINISH_BUTTON"),
          // The parcel that was scanned last still has to get in.
          action: unlessAtWork(closeContainer(currentContainer)),
        },
      ],
    }),
  });
}

/**
 * Closing uses the same request as preparing, told apart by its use case. The dialog is left only
 * on success, and without a container nothing is sent.
 */
const closeContainer = (container: DataModel<HandlingUnit | null | undefined>): Action =>
  conditionalAction(
    [container],
    (current) =>
      current &&
      runRequest({
        request: HandlingUnitApi.prepareForLinking({
          key: current.key,
          request: { usecase: "HU_CLOSE" },
        }),
        onSuccess: [
          showToast({ message: "zib.add-package.dialog.finish.success.toast" }),
          closeDialog(),
        ],
      }),
  );

/** Why a parcel can't be put into a container by hand; the first that holds is told. */
const refusals: [reason: string, holds: (parcel: HandlingUnit) => unknown][] = [
  ["noManualOption", (parcel) => !hasEntry(parcel, "MANUAL")],
  ["noFinalDestination", (parcel) => !destinationCodeOf(parcel)],
  ["packageAlreadyLinked", ({ parentHandlingUnit }) => parentHandlingUnit?.key],
  ["FinalDestinationReached", (parcel) => parcel.position?.code === destinationCodeOf(parcel)],
];

/**
 * Checks the parcel first, then has a missing number stored, and links last; a parcel that is
 * refused is therefore never asked for its number. One that already lies in this very container is
 * refused as well, but the container is read again so that its row turns up.
 */
function addParcel(container: HandlingUnit, parcel: HandlingUnit): Action {
  // Where no rule holds, find gives undefined, and the empty array leaves reason undefined, which
  // means the parcel may go in. The order of the rules counts: a parcel that has a parent and also
  // stands at its destination is told packageAlreadyLinked.
  const [reason] = refusals.find(([, holds]) => holds(parcel)) ?? [];
  return reason
    ? [
        refuseScan(`zib.add-package.dialog.toast.error.${reason}`),
        // Where the read after its link has failed, the list does not show it yet.
        parcel.parentHandlingUnit?.key === container.key && readBeside,
      ]
    : onceNumbered(parcel, linkPackageToContainer(container, parcel));
}

/**
 * One comparison decides both the sound and the question, so they can't disagree. For a container
 * to D1 and a parcel to D2, the alert plays and the link waits for a yes; with equal destinations,
 * or none on the container, it is sent at once.
 */
function linkPackageToContainer(container: HandlingUnit, parcel: HandlingUnit): Action {
  const isElsewhere = hasOtherDestination(container, parcel);
  return [
    isElsewhere && playFeedback({ sound: "ALERT" }),
    runRequest({
      confirmation: isElsewhere
        ? {
            title: "zib.add-package.dialog.confirm-destination.title",
            message: "zib.add-package.dialog.confirm-destination.message",
            confirmLabel: "zib.add-package.dialog.confirm-destination.button.ok",
            cancelLabel: "zib.add-package.dialog.confirm-destination.button.cancel",
          }
        : undefined,
      request: HandlingUnitApi.linkHandlingUnit({
        key: container.key,
        linkHandlingUnits: [parcel],
      }),
      onSuccess: [readBeside, playFeedback({ sound: "SUCCESS" })],
      // The failure is told in either case. Only when the backend was unreachable is it open
      // whether the link was made, so only then is the container read again.
      onError: (failure) => [
        refuseFailedScan(failure),
        // It may have got in, and then would be refused at the next scan.
        failure.unreachable && readBeside,
      ],
    }),
  ];
}

// ---- Out of its container

interface RemovePackageValues {
  packageScan?: Text;
  /**
   * The parcels taken out since the dialog was built, in the order of their scans.
   */
  scannedPackages: HandlingUnit[];
}

/**
 * No container is chosen here: each parcel names its own, so parcels from several containers can
 * be taken out in one go. The list is kept in the dialog and is not read from the backend.
 */
export function RemovePackageDialog({
  packageScan,
  scannedPackages,
}: DialogValues<RemovePackageValues>): DialogView {
  // Has to be set before the view is built: the header's hidden state reads the length, and
  // takeOut spreads the old list into the new one.
  scannedPackages.value = [];
  return dialogView({
    id: "remove-package-dialog",
    header: { title: "zib.remove-package.dialog.title" },
    content: [
      scanInput({
        id: "remove-package-input-scan",
        label: "zib.remove-package.dialog.scan.label",
        instruction: "zib.remove-package.dialog.scan.instruction",
        data: packageScan,
        fillsList: true,
        inTurn: true,
        keepFocus: true,
        action: findParcel(packageScan, (parcel) => takeOut(parcel, scannedPackages)),
      }),
      textLabel({
        id: "remove-package-list-header",
        text: "zib.remove-package.dialog.list.header",
        hidden: bound([scannedPackages], (parcels) => !parcels.length),
      }),
      list({
        id: "remove-package-list",
        data: scannedPackages,
        noDataInfo: {},
        listItem: (parcel) => parcelRow(parcel),
      }),
    ],
  });
}

/**
 * The container comes from the parcel that was just read, so a parcel scanned a second time after
 * it was taken out has no parent left and is refused instead of listed twice.
 */
function takeOut(parcel: HandlingUnit, scannedPackages: DataModel<HandlingUnit[]>): Action {
  const container = parcel.parentHandlingUnit?.key;
  if (!container) return refuseScan("zib.remove-package.dialog.toast.error.noParentHandlingUnit");
  return runRequest({
    request: HandlingUnitApi.unlinkHandlingUnit({ key: container, unlinkHandlingUnits: [parcel] }),
    onSuccess: [
      does(() => {
        // A new array is assigned, so the change goes through the model that the header and the
        // list are bound to. The parcel added is the one read before the unlinking, and its
        // parentHandlingUnit still names the old container.
        scannedPackages.value = [...scannedPackages.value, parcel];
      }),
      playFeedback({ sound: "SUCCESS" }),
    ],
    onError: refuseFailedScan,
  });
}
