import {
  contactField,
  contentFields,
  costcenterField,
  emailField,
  endField,
  endTimeField,
  externalIdField,
  phoneField,
  photoFields,
  priorityField,
  quantityField,
  remarkField,
  retourField,
  startField,
  startTimeField,
  targetFields,
  transportTypeField,
  vinField,
} from "#library/orders/create/fields.ts";
import {
  choicesOfNewOrder,
  type NewOrder,
  prepareWorkOrder,
} from "#library/orders/create/new-order.ts";
import {
  findByScan,
  grantedSteps,
  QuickScanDialog,
  type QuickScanStep,
} from "#library/quick-scan-dialog.ts";
import {
  type Action,
  bound,
  conditionalAction,
  type DataModel,
  type DialogView,
  dialogView,
  featureFlagModel,
  hasAccessRight,
  openDialog,
  type RoleAccessItem,
  roleAccessItemsModel,
  setDialogValue,
} from "#platform";
import { goToWorkHome } from "../../routing.ts";
import { saveBar } from "./save-bar.ts";

/** All that can be said about a new order. */
export function CreateWorkOrderDialog(values: NewOrder): DialogView {
  prepareWorkOrder(values);
  return dialogView({
    id: "createworkorder",
    header: { title: "zib.dialog.createWorkOrder.title" },
    onShow: (isFirst) => isFirst && openQuickScan(values),
    readonly: values.unanswered,
    reads: choicesOfNewOrder(values),
    content: bound([roleAccessItemsModel()], (rights) => [
      vinField(values, rights),
      externalIdField(values, rights),
      startField(values, hasAccessRight(rights, "ZIB.CREATE_ORDER.START.MANDATORY")),
      endField(values),
      transportTypeField(values),
      quantityField(values),
      priorityField(values),
      startTimeField(values),
      endTimeField(values),
      remarkField(values),
      costcenterField(values),
      phoneField(values, rights),
      contactField(values, rights),
      emailField(values, rights),
      ...photoFields(values, rights),
      retourField(values),
      ...targetFields(values, rights),
      ...contentFields(values, rights),
    ]),
    footer: saveBar("create-work-order-actions", values, afterSaving),
  });
}

/** Some create one order after the other: each begins with an empty form. */
const afterSaving: Action = conditionalAction(
  [featureFlagModel("ORDERCREATIONSTAYINDIALOG")],
  (stays) =>
    stays ? openDialog({ dialog: CreateWorkOrderDialog, transition: "root" }) : goToWorkHome,
);

/** At once: what is scanned for a step must not end up in the form. */
const openQuickScan = (values: NewOrder): Action =>
  conditionalAction([roleAccessItemsModel()], (rights) => {
    const steps = quickScanSteps(values, rights);
    return (
      steps.length > 0 &&
      openDialog({
        dialog: QuickScanDialog,
        parameter: {
          id: "create-order-quickscan",
          title: "zib.dialog.createWorkOrder.title",
          steps,
          isReady: bound(
            [values.positions, values.transportTypes],
            (positions, types) => positions && types,
          ),
        },
      })
    );
  });

function quickScanSteps(values: NewOrder, rights: RoleAccessItem[]): QuickScanStep[] {
  const { positions, transportTypes } = values;
  const oneOf = <Item extends { code: string }>(
    items: DataModel<Item[] | undefined>,
    chosen: DataModel<Item | null | undefined>,
  ) => ({
    accepts: (code: string) => findByScan(items.value, code),
    take: (code: string) => setDialogValue(chosen, findByScan(items.value, code)),
  });
  const anyText = (field: DataModel<string | null | undefined>) => ({
    take: (code: string) => setDialogValue(field, code),
  });
  // biome-ignore format: a table is read by its lines
  return grantedSteps(rights, [
    { right: "ZIB.CREATE_ORDER.QUICKSCAN.STARTPOSITION", name: "startposition", label: "zib.startPosition", ...oneOf(positions, values.selectedStart) },
    { right: "ZIB.CREATE_ORDER.QUICKSCAN.ENDPOSITION", name: "endposition", label: "zib.endPosition", ...oneOf(positions, values.selectedEnd) },
    { right: "ZIB.CREATE_ORDER.QUICKSCAN.EXTERNALID", name: "externalid", label: "zib.create-order.externalId.label", ...anyText(values.externalId) },
    { right: "ZIB.CREATE_ORDER.QUICKSCAN.TRANSPORTTYPE", name: "transporttype", label: "zib.transportType", ...oneOf(transportTypes, values.selectedTransportType) },
    { right: "ZIB.CREATE_ORDER.QUICKSCAN.REMARK", name: "remark", label: "zib.remark", ...anyText(values.remark) },
    { right: "ZIB.CREATE_ORDER.QUICKSCAN.COSTCENTER", name: "costcenter", label: "zib.costcenter", ...anyText(values.costcenter) },
  ]);
}
