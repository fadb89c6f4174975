// Actions that each terminal sets up for itself on the backend.
import {
  type Action,
  actionBar,
  bound,
  button,
  type Control,
  callbackAction,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  requestModel,
  runRequest,
  textLabel,
} from "#platform";
import type { AdditionalDataValue } from "#services/basics.ts";
import {
  type ActionButton,
  type ActionGroup,
  ActionGroupApi,
} from "#services/resources/action-group-api.ts";
import { additionalDataControls, collectFields } from "../additional-data.ts";
import { tellOutcome } from "../commands.ts";

export function ActionButtonsDialog(
  values: DialogValues<{ actionButtonGroups?: ActionGroup[] }>,
): DialogView {
  const { actionButtonGroups: groups } = values;
  values.actionButtonGroups = requestModel(ActionGroupApi.getGroupedActions({}));
  return dialogView({
    id: "action-buttons",
    header: { title: "zib.action-buttons-dialog.title" },
    reads: [groups],
    content: bound([groups], (all) =>
      all?.flatMap(({ name, actions }) => [
        textLabel({ text: name }),
        ...(actions ?? []).map(actionControl),
      ]),
    ),
  });
}

const actionControl = (actionButton: ActionButton): Control =>
  button({
    id: actionButton.key,
    label: actionButton.label,
    action: actionButton.inputs?.length
      ? openDialog({ dialog: ActionButtonInputsDialog, parameter: { actionButton } })
      : performAction(actionButton, []),
  });

export function ActionButtonInputsDialog(
  values: DialogValues<object>,
  { actionButton }: { actionButton: ActionButton },
): DialogView {
  const { inputs } = actionButton;
  return dialogView({
    id: "action-buttons-dialog",
    header: { title: "zib.action-buttons-additional-inputs-dialog.title" },
    content: additionalDataControls(values, inputs),
    footer: actionBar({
      id: "action-button-inputs-actionbar",
      actions: [
        {
          id: "action-button-execute",
          label: "zib.confirm",
          primary: true,
          useDialogValidation: true,
          action: callbackAction(() => [
            performAction(actionButton, collectFields(values, inputs)),
            closeDialog(),
          ]),
        },
      ],
    }),
  });
}

/** The groups may be others then. */
const performAction = ({ key }: ActionButton, inputs: AdditionalDataValue[]): Action =>
  runRequest({
    request: ActionGroupApi.performAction({ key, request: { inputs } }),
    onSuccess: (answer) => tellOutcome(answer, answer?.message || "zib.saved"),
  });
