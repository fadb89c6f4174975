// A parcel service brings its parcels: they are collected in a container, and the list of them is printed.
import { refuseFailedScan } from "#library/commands.ts";
import { printLoadingList } from "#library/parcels/loading-list.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  actionBar,
  bound,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  navigationTile,
  openDialog,
  outputField,
  playFeedback,
  readBeside,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  textLabel,
  whileMissing,
} from "#platform";
import type { Organization } from "#services/basics.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { prepareContainer } from "./prepare-container.ts";

// ---- Which container

interface PrepareValues {
  carriers?: Organization[];
  selectedCarrier?: Organization | null;
  containerScan?: string | null;
}

/**
 * First step of receiving: a carrier may be chosen, a container is scanned, and the backend
 * prepares it for that carrier. The scan and the button run the same action, so a code typed by
 * hand takes the same way as a scanned one.
 */
export function ReceiveContainerPrepareDialog(values: DialogValues<PrepareValues>): DialogView {
  const { carriers, selectedCarrier, containerScan } = values;
  values.carriers = requestModel(DeliveryApi.getCarriers({ relation: "PAKETDL" }));
  // Code and carrier are read when the action runs, not when the dialog is built, so a carrier
  // chosen later still counts. An empty code sends nothing.
  const prepare = callbackAction(() => {
    const key = containerScan.value ?? "";
    // Choosing a carrier is not required here: without one, null is turned into undefined and the
    // request goes out all the same.
    return prepareContainer({
      key,
      request: {
        usecase: "KEP_RECEIVE",
        handlingUnit: { key },
        carrier: selectedCarrier.value ?? undefined,
      },
      unknown: "zib.receive-container-prepare.dialog.container-scan.Error",
      // Runs only when the backend has named a container; after a failure or an unknown code the
      // field keeps what was scanned. Emptying it also disables the button, which is enabled by
      // the field's value.
      onPrepared: (containerKey) => [
        // Whoever comes back for the next container must not get this one again.
        setDialogValue(containerScan, ""),
        openDialog({ dialog: ReceiveContainerAddPackageDialog, parameter: { containerKey } }),
      ],
    });
  });
  return dialogView({
    id: "receive-container-prepare-dialog",
    header: { title: "zib.receive-container-prepare.dialog.title" },
    reads: [whileMissing(carriers)],
    content: [
      catalogueSelect<Organization>({
        id: "carrier-select",
        label: "zib.receive-container-prepare.dialog.carrier-select.label",
        items: carriers,
        // The carriers are picked by their code, such as RAILCO, with the name as the description.
        title: ({ code }) => code,
        description: "name",
        data: selectedCarrier,
      }),
      scanInput({
        id: "container-scan",
        label: "zib.receive-container-prepare.dialog.container-scan.label",
        instruction: "zib.receive-container-prepare.dialog.container-scan.instruction",
        data: containerScan,
        keepFocus: true,
        countsAsTyped: true,
        action: prepare,
      }),
    ],
    footer: actionBar({
      id: "receive-container-prepare-actionbar",
      actions: [
        {
          id: "receive-container-prepare",
          label: "zib.receive-container-prepare.dialog.prepare.button",
          primary: true,
          isEnabled: containerScan,
          action: prepare,
        },
      ],
    }),
  });
}

// ---- Its parcels

interface AddPackageValues {
  currentContainer?: HandlingUnit | null;
  packageScan?: string | null;
}

/**
 * Second step: each scan links a parcel to the prepared container. Unlike the dialog for adding
 * parcels by hand, it neither looks the parcel up nor checks it nor asks about its destination.
 * The backend alone decides, and its refusal is what the user gets to see.
 */
function ReceiveContainerAddPackageDialog(
  values: DialogValues<AddPackageValues>,
  { containerKey }: { containerKey: string },
): DialogView {
  const { currentContainer, packageScan } = values;
  // The key is used just as the backend gave it when preparing. This one model feeds the carrier,
  // the container's name and the quantity, and it is handed on to the list dialog.
  values.currentContainer = requestModel(HandlingUnitApi.getHandlingUnit({ key: containerKey }));
  return dialogView({
    id: "receive-container-add-package-dialog",
    header: { title: "zib.receive-container-add-package.dialog.title" },
    reads: [currentContainer],
    content: [
      outputField({
        id: "carrier-name",
        label: "zib.receive-container-add-package.dialog.Carrier.Label",
        value: bound([currentContainer], (container) => container?.dealer?.key),
      }),
      outputField({
        id: "currentcontainer-name",
        label: "zib.receive-container-add-package.dialog.Container.Label",
        value: currentContainer.member("key"),
      }),
      scanInput({
        id: "package-scan",
        label: "zib.receive-container-add-package.dialog.package-scan.label",
        instruction: "zib.receive-container-add-package.dialog.package-scan.instruction",
        data: packageScan,
        fillsList: true,
        inTurn: true,
        focus: true,
        keepFocus: true,
        action: callbackAction(() => {
          // The parcel is sent by its bare key, with an entry that names the use case. After a
          // success the container is read again, and that is what moves the quantity, say from 1
          // to 2; no count is kept here. A failed scan leaves it as it is.
          const key = packageScan.value;
          return (
            key &&
            runRequest({
              request: HandlingUnitApi.linkHandlingUnit({
                key: containerKey,
                linkHandlingUnits: [
                  { key, additionalData: [{ key: "USECASE", value: "KEP_RECEIVE" }] },
                ],
              }),
              onSuccess: [readBeside, playFeedback({ sound: "SUCCESS" })],
              onError: refuseFailedScan,
            })
          );
        }),
      }),
      textLabel({ id: "packages-header", text: "" }),
      navigationTile({
        id: "packages-quantity-item",
        title: "zib.receive-container-add-package.dialog.packages-quantity-item.title",
        quantity: bound([currentContainer], (container) => parcelsIn(container).length),
        state: "UNREAD",
        action: openDialog({
          dialog: ReceiveContainerPackageListDialog,
          parameter: { currentContainer },
        }),
      }),
    ],
  });
}
/**
 * Shared by the quantity and the list, so the number on the tile agrees with the rows behind it. A
 * missing container, or one without linked parcels, counts as empty: the tile shows 0 instead of
 * failing.
 */
const parcelsIn = (container: HandlingUnit | null | undefined) =>
  container?.linkedHandlingUnits ?? [];

/**
 * Gets the model of the container, not a copy of its parcels. The rows therefore follow when the
 * container is read again, and no key has to be passed along.
 */
function ReceiveContainerPackageListDialog(
  _: DialogValues<object>,
  { currentContainer }: { currentContainer: DataModel<HandlingUnit | null | undefined> },
): DialogView {
  // Also decides on the print button: with a length of 0 it is disabled, so no empty list is
  // printed.
  const parcels = bound([currentContainer], parcelsIn);
  return dialogView({
    id: "receive-container-package-list-dialog",
    header: { title: "zib.receive-container-package-list.dialog.title" },
    reads: [currentContainer],
    content: list({
      id: "linkedpackage-list",
      data: parcels,
      noDataInfo: {},
      // Just the key is shown here. The destination plays no part in receiving, so parcelRow with
      // its destination code is not used.
      listItem: ({ key }) => listItem({ id: "parcel", title: key }),
    }),
    footer: actionBar({
      id: "receive-container-package-list-actionbar",
      actions: [
        {
          id: "receive-container-printlist",
          label: "zib.receive-container-package-list.dialog.printlist.button",
          primary: true,
          isEnabled: bound([parcels], (all) => all.length),
          action: callbackAction(() => printLoadingList(currentContainer.value?.key ?? "")),
        },
      ],
    }),
  });
}
