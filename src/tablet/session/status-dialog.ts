/*
 * Shows the signed-in user's key figures and working data beside the controls that change profile
 * or position. Both prepare calls work on `values` before the view is built from it. The content
 * is bound to the access rights and the user information, so it is built anew when either changes.
 */
import {
  keyFigures,
  loginTimeField,
  prepareUserStatusObservers,
  prepareUserStatusValues,
  resourceField,
  statusChangeControls,
  type UserStatusValues,
  userRoleField,
  userStatusInfoControl,
  userStatusReads,
} from "#library/session/user-status.ts";
import {
  bound,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  modelOf,
  outputField,
  roleAccessItemsModel,
  sideBySideColumns,
  titledSection,
} from "#platform";

export function StatusDialog(values: DialogValues<UserStatusValues>): DialogView {
  // Set before the two prepare calls, so they find it in place. With it a choice is sent at once;
  // this page has no button to save.
  values.changeDirectly = modelOf<boolean | undefined>(true);
  prepareUserStatusValues(values);
  prepareUserStatusObservers(values);
  // The two calls of `keyFigures` start at 0 and 3, so up to six figures fit: 0 to 2 in the first
  // row, 3 to 5 in the second.
  return dialogView({
    id: "status-dialog",
    header: { title: "zib.status" },
    reads: userStatusReads(values),
    content: bound([roleAccessItemsModel(), values.userInformation], (rights, information) => [
      keyFigures(information, 0, { justify: "end" }),
      keyFigures(information, 3, { justify: "end" }),
      titledSection({
        id: "trailer-details",
        title: "zib.user-status-dialog.userinformation.label",
        content: sideBySideColumns({
          content: [
            column({ content: workingData(values) }),
            column({ content: statusChangeControls(values, rights) }),
          ],
        }),
      }),
    ]),
  });
}

const workingData = (values: DialogValues<UserStatusValues>) => [
  outputField({ id: "status-user", label: "zib.user", value: values.user }),
  userStatusInfoControl(values),
  userRoleField(values),
  resourceField(values),
  loginTimeField(values),
];
