// Actions that each terminal sets up for itself on the backend.
import {
  type Action,
  actionBar,
  bound,
  button,
  type Control,
  callbackAction,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  observe,
  openDialog,
  reloadDialogValue,
  requestModel,
  runRequest,
  setDialogValue,
  textLabel,
} from "#platform";
import type { AdditionalDataValue } from "#services/basics.ts";
import {
  type ActionButton,
  type ActionGroup,
  ActionGroupApi,
} from "#services/resources/action-group-api.ts";
import { additionalDataControls, collectFields } from "../additional-data.ts";
import { showSuccessToast } from "../commands.ts";

interface ActionButtonsValues {
  actionButtonGroups?: ActionGroup[];
  /** An action has been carried out: the groups may have changed. */
  updateActionButton?: boolean;
}

export function ActionButtonsDialog(values: DialogValues<ActionButtonsValues>): DialogView {
  const { actionButtonGroups, updateActionButton } = values;
  values.actionButtonGroups = requestModel(ActionGroupApi.getGroupedActions({}));
  observe(
    [updateActionButton],
    (isDue) =>
      isDue && [reloadDialogValue(actionButtonGroups), setDialogValue(updateActionButton, false)],
  );
  return dialogView({
    id: "action-buttons",
    header: { title: "zib.action-buttons-dialog.title" },
    content: bound([actionButtonGroups], (groups) =>
      actionButtonGroupsContent(groups, updateActionButton),
    ),
  });
}

const actionButtonGroupsContent = (
  groups: readonly ActionGroup[] | undefined,
  updateActionButton: DataModel<boolean | undefined>,
): Control[] | undefined =>
  groups?.flatMap(({ name, actions }) => [
    textLabel({ text: name }),
    ...actions.map((actionButton) =>
      button({
        id: actionButton.key,
        label: actionButton.label,
        action: actionButton.inputs?.length
          ? openDialog({
              dialog: ActionButtonInputsDialog,
              parameter: { actionButton, updateActionButton },
            })
          : performAction(actionButton, [], updateActionButton),
      }),
    ),
  ]);

interface ActionButtonParameters {
  actionButton: ActionButton;
  updateActionButton: DataModel<boolean | undefined>;
}
export function ActionButtonInputsDialog(
  values: DialogValues<object>,
  { actionButton, updateActionButton }: ActionButtonParameters,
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
            performAction(actionButton, collectFields(values, inputs), updateActionButton),
            closeDialog(),
          ]),
        },
      ],
    }),
  });
}

const performAction = (
  { key }: ActionButton,
  inputs: AdditionalDataValue[],
  updateActionButton: DataModel<boolean | undefined>,
): Action =>
  runRequest({
    request: ActionGroupApi.performAction({ key, request: { inputs } }),
    onSuccess: (answer) => [
      setDialogValue(updateActionButton, true),
      showSuccessToast(answer?.message),
    ],
  });
