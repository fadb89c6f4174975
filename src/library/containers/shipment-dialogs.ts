// A container leaves by rail: it is found, linked to its railcar, and its departure is confirmed.
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  type Dialog,
  type DialogValues,
  dialogView,
  type Failure,
  observe,
  openDialog,
  outputField,
  reloadDialogValue,
  reportFailure,
  requestModel,
  returnToDialog,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
  text,
  unlessAtWork,
  whileMissing,
} from "#platform";
import { MasterDataApi, WorkflowUseCase } from "#services/master-data/master-data-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { AdditionalDataAnswer } from "#services/units/unit-requests.ts";
import { additionalDataControls } from "../additional-data.ts";
import { formatContainerCode, formatPosition } from "../formatters.ts";
import {
  foundUnitsView,
  huInformationUpdatePositionDialog,
  type UnitPages,
} from "../yard/unit-dialogs.ts";
import {
  customerFilter,
  positionFilter,
  searchUnitsAction,
  type UnitSearchValues,
} from "../yard/unit-search.ts";

const useCase = WorkflowUseCase.CONTAINERSHIPMENT;

// ---- Which container

export const containerSearchForShipmentDialog =
  (pages: UnitPages): Dialog<object> =>
  (values: DialogValues<UnitSearchValues>) => {
    values.positions = requestModel(MasterDataApi.getAllPositions({ useCase }));
    const search = (byCode = false) =>
      searchUnitsAction(values, {
        type: "CONTAINER",
        byCode,
        onOne: (container) => openShipment(pages, container),
        onSeveral: (containers, selectedFilters) =>
          openDialog({
            dialog: containerSearchForShipmentResultDialog(pages),
            transition: "forward",
            parameter: { containers, selectedFilters },
          }),
      });
    return dialogView({
      id: "containersearchforshipment-dialog",
      header: { title: "zib.containersearchforshipment.dialog.container-shipment.title" },
      reads: [whileMissing(values.positions)],
      content: [
        ...pages.section({
          content: [
            scanInput({
              id: "containersearchforshipment-single-scan",
              label: "zib.containersearchforshipment.dialog.container-shipment.singlescan.label",
              instruction:
                "zib.containersearchforshipment.dialog.container-shipment.singlescan.instruction",
              data: values.scannedCode,
              scanInputType: values.scanInputType,
              keepFocus: true,
              action: search(true),
            }),
          ],
        }),
        ...pages.section({
          id: "container-shipment-header",
          title: "zib.containersearchforshipment.dialog.container-shipment.header",
          content: [positionFilter(values), customerFilter(values)],
        }),
      ],
      footer: actionBar({
        id: "containersearchforshipment-dialog-actionbar",
        actions: [
          {
            id: "containersearchforshipment-search-button",
            label: "zib.containersearchforshipment.dialog.container-shipment.search.label",
            primary: true,
            useDialogValidation: true,
            action: search(),
          },
        ],
      }),
    });
  };

interface ResultParameters {
  containers: readonly HandlingUnit[];
  selectedFilters: readonly string[];
}
const containerSearchForShipmentResultDialog =
  (pages: UnitPages): Dialog<ResultParameters> =>
  (_, { containers: units, selectedFilters: filters }) =>
    foundUnitsView(pages, {
      name: "containersearchforshipmentresult",
      listId: "containersearchforshipmentresult-containers",
      units,
      filters,
      icon: ({ parentHandlingUnit }) =>
        parentHandlingUnit && { id: "railcar-icon", glyph: "train", color: "light-green" },
      open: (container) => openShipment(pages, container),
    });

const openShipment = (pages: UnitPages, container: HandlingUnit) =>
  openDialog({
    dialog: containerShipmentDialog(pages),
    transition: "forward",
    parameter: { container },
  });

// ---- Its way out

interface ShipmentValues {
  container?: HandlingUnit | null;
  additionalData?: AdditionalDataAnswer;
  /** The code of the one that it stands on. */
  railcar?: string | null;
}
type Values = DialogValues<ShipmentValues>;

const containerShipmentDialog =
  (pages: UnitPages): Dialog<{ container: HandlingUnit }> =>
  (values: Values, { container: found }) => {
    const { container, additionalData, railcar } = values;
    const { key, customer } = found;
    values.container = requestModel(HandlingUnitApi.getHandlingUnit({ key }), {
      fallbackValue: found,
    });
    values.additionalData = requestModel(
      HandlingUnitApi.getAdditionalData({ key, useCase: "INFORMATION" }),
    );
    // Only when it has changed: a code that is being typed stays.
    railcar.value = found.parentHandlingUnit?.key;
    observe([codeOfRailcar(container)], (code) => setDialogValue(railcar, code));
    return dialogView({
      id: "containershipment-dialog",
      header: {
        title: "zib.containershipment.dialog.title",
        ribbon: { title: key, description: customer?.name, color: "dark-blue" },
        contextMenu: {
          title: formatContainerCode(key),
          actions: [
            {
              id: "update-position-container",
              label: "zib.hu-information.update-position-container.label",
              primary: true,
              action: openDialog({
                dialog: huInformationUpdatePositionDialog(pages),
                parameter: { handlingUnit: container, useCase },
              }),
            },
          ],
        },
      },
      reads: [container, additionalData],
      content: bound([container, additionalData], (unit, answer) =>
        pages.section({
          id: "infos",
          content: [
            ...(unit && answer ? containerDetails(values, unit, answer) : []),
            linkToRailcar(values, key),
          ],
        }),
      ),
      footer: actionBar({
        id: "containershipment-dialog-actionbar",
        actions: [
          {
            id: "confirm-shipment",
            label: "zib.confirm",
            primary: true,
            // A code that was typed and not sent yet would name another railcar than it leaves on.
            isEnabled: bound(
              [container, railcar],
              (unit, code) => !!code && unit?.parentHandlingUnit?.key === code,
            ),
            disabledDescription: text("form.missing", "zib.railCarCode"),
            // Not while it is put on another railcar.
            action: unlessAtWork(confirmShipment(key)),
          },
        ],
      }),
    });
  };

const codeOfRailcar = (container: Values["container"]) =>
  container.member("parentHandlingUnit").member("key");

const containerDetails = (
  values: Values,
  container: HandlingUnit,
  { additionalData }: AdditionalDataAnswer,
): Control[] => [
  outputField({
    id: "container-type",
    label: "zib.containerType",
    value: container.containerType,
  }),
  outputField({
    id: "container-size",
    label: "zib.containerSize",
    value: container.containerSize,
  }),
  outputField({ id: "hu-position", label: "zib.position", value: formatPosition(container) }),
  ...additionalDataControls(values, additionalData, true, true),
];

const linkToRailcar = (values: Values, key: string): Control =>
  scanInput({
    id: "link-to-railcar",
    label: "zib.railCarCode",
    data: values.railcar,
    keepScannedValue: true,
    required: true,
    action: callbackAction(() => {
      const code = values.railcar.value;
      return code && moveToRailcar(values, key, code);
    }),
  });

/**
 * It leaves its old railcar first, and goes back there when the new one is refused. Whatever happens on the way, the field
 * tells where it stands now.
 */
function moveToRailcar({ container, railcar }: Values, key: string, code: string): Action {
  const standsOn = codeOfRailcar(container);
  const before = standsOn.value;
  const tell = setDialogValue(railcar, standsOn);
  const read = reloadDialogValue(container, { onSuccess: tell });
  const orElse = (refused: Action) => (failure: Failure) => [
    reportFailure(failure),
    failure.unreachable ? read : refused,
  ];
  const linkTo = (target: string, refused: Action) =>
    runRequest({
      request: HandlingUnitApi.linkHandlingUnit({ key: target, linkHandlingUnits: [{ key }] }),
      onSuccess: read,
      onError: orElse(refused),
    });
  if (!before || before === code) return linkTo(code, tell);
  return runRequest({
    request: HandlingUnitApi.unlinkHandlingUnit({ key: before, unlinkHandlingUnits: [{ key }] }),
    onSuccess: [
      setDialogValue(container.member("parentHandlingUnit"), undefined),
      linkTo(code, linkTo(before, tell)),
    ],
    onError: orElse(tell),
  });
}

const confirmShipment = (key: string): Action =>
  runRequest({
    request: HandlingUnitApi.setHandlingUnitLeft({ key, request: {} }),
    onSuccess: [
      returnToDialog({ dialogId: "containersearchforshipment-dialog" }),
      showToast({ message: text("zib.handlingUnitSetLeftSuccessfully", key) }),
    ],
  });
