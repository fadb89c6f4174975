import { creatingButton } from "#library/creating-button.ts";
import { splitIntoRows } from "#library/lists.ts";
import {
  contactField,
  contentFields,
  costcenterField,
  emailField,
  endField,
  endTimeField,
  externalIdField,
  phoneField,
  priorityField,
  quantityField,
  remarkField,
  retourField,
  startField,
  startTimeField,
  transportTypeField,
  vinField,
} from "#library/orders/create/fields.ts";
import {
  canSelfAssign,
  choicesOfNewOrder,
  createOrder,
  type NewOrder,
  prepareWorkOrder,
} from "#library/orders/create/new-order.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  type DialogView,
  dialogView,
  hasAccessRight,
  iconButton,
  type Nothing,
  openDialog,
  roleAccessItemsModel,
  row,
  titledSection,
} from "#platform";
import { AssignedOrdersDialog } from "../../openers.ts";

export function ChooseCreateOrderTypeDialog(): DialogView {
  return dialogView({
    id: "choose-create-order-type-dialog",
    header: { title: "zib.choose-create-work-order-type-dialog.title" },
    content: iconButton({
      id: "create-work-order",
      label: "zib.choose-create-order-type-dialog.create-work-order.button",
      icon: { id: "create-work-order-icon", glyph: "truck" },
      action: openDialog({ dialog: CreateWorkOrderDialog }),
    }),
  });
}

const toOrders: Action = openDialog({ dialog: AssignedOrdersDialog, transition: "root" });

function CreateWorkOrderDialog(values: NewOrder): DialogView {
  prepareWorkOrder(values);
  const create = (selfAssign: boolean) =>
    createOrder(values, {
      selfAssign,
      leave: () => toOrders,
      created: "zib.create-order.success",
    });
  return dialogView({
    id: "create-work-order-dialog",
    header: { title: "zib.dialog.createWorkOrder.title" },
    readonly: values.unanswered,
    reads: choicesOfNewOrder(values),
    content: bound([roleAccessItemsModel()], (rights) => [
      titledSection({
        id: "additional-infomation",
        content: [
          ...inPairs([
            startField(values, hasAccessRight(rights, "ZIB.CREATE_ORDER.START.MANDATORY")),
            endField(values),
            vinField(values, rights),
            quantityField(values),
            transportTypeField(values),
            priorityField(values),
            startTimeField(values),
            endTimeField(values),
          ]),
          ...contentFields(values, rights),
        ],
      }),
      titledSection({
        id: "additional-infomation",
        title: "zib.create-order.additional-infomation.label",
        content: inPairs([
          remarkField(values),
          costcenterField(values),
          externalIdField(values, rights),
          contactField(values, rights),
          phoneField(values, rights),
          emailField(values, rights),
          retourField(values),
        ]),
      }),
    ]),
    footer: actionBar({
      id: "action-bar",
      actions: [
        { id: "cancel", label: "cancel", destructive: true, action: toOrders },
        creatingButton(values, {
          id: "assign-self",
          label: "zib.selfAssign",
          isEnabled: bound(
            [values.isComplete, canSelfAssign()],
            (isComplete, canTakeIt) => isComplete && canTakeIt,
          ),
          create: create(true),
        }),
        creatingButton(values, {
          id: "create",
          label: "zib.createOrder",
          primary: true,
          isEnabled: values.isComplete,
          create: create(false),
        }),
      ],
    }),
  });
}

const inPairs = (fields: readonly (Control | Nothing)[]): Control[] =>
  splitIntoRows(
    fields.flatMap((field) => field || []),
    2,
  ).map((content) => row({ scaleItems: true, content }));
