/*
 * Shows the user's key figures and working data, with controls to change profile and position
 * beside them. The prepare calls set up `values`, and the fields then read from it. Rights and
 * user information are bound together, so a change in either rebuilds the content and decides anew
 * which controls appear.
 */
import {
  bound,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  modelOf,
  outputField,
  roleAccessItemsModel,
  row,
  sideBySideColumns,
  textInput,
  titledSection,
} from "#platform";
import type { UserInformation } from "#platform/backend/services/records/resources.ts";
import {
  changePositionControl,
  changeProfileControl,
  hasResourceInformation,
  prepareUserStatusObservers,
  prepareUserStatusValues,
  type UserStatusValues,
  userStatusInfoControl,
} from "../library/session/user-status.ts";

export function StatusDialog(values: DialogValues<UserStatusValues>): DialogView {
  // Must be in `values` before the prepare calls run, as they may read it. It is a model and not a
  // plain `true`, which is what the type of `values` asks for.
  values.changeDirectly = modelOf<boolean | undefined>(true);
  prepareUserStatusValues(values);
  prepareUserStatusObservers(values);
  // The two rights take something away: holding one removes its control, since the negated check
  // then yields `false` in place of a control. A user with neither right gets both controls.
  return dialogView({
    id: "status-dialog",
    header: { title: "zib.status" },
    content: bound([roleAccessItemsModel(), values.userInformation], (rights, information) => [
      keyFigures(information, 0),
      keyFigures(information, 3),
      titledSection({
        id: "trailer-details",
        title: "zib.user-status-dialog.userinformation.label",
        content: sideBySideColumns({
          content: [
            column({ content: workingData(values) }),
            column({
              content: [
                !hasAccessRight(rights, "ZIB_STATUS_PROFILE_NO_CHANGE") &&
                  changeProfileControl(values),
                !hasAccessRight(rights, "ZIB_STATUS_POSITION_NO_CHANGE") &&
                  changePositionControl(values),
              ],
            }),
          ],
        }),
      }),
    ]),
  });
}

/** Three of them, from `first` on. */
function keyFigures(information: UserInformation | undefined, first: number) {
  // Missing information counts as no figures, so both rows are hidden until it has loaded.
  const kpis = information?.kpis ?? [];
  // With four figures, the row from 0 shows 0 to 2 and the row from 3 shows the last one. With
  // three, the second row has 3 <= 3 and is hidden. A `null` entry passes through as an empty
  // place, and the ids count over the whole list, so the figures after it keep their numbers.
  return row({
    justify: "end",
    hidden: kpis.length <= first,
    content: kpis.slice(first, first + 3).map(
      (kpi, index) =>
        kpi &&
        textInput({
          id: `kpi${first + index}`,
          label: kpi.label,
          preset: kpi.value,
          readonly: true,
        }),
    ),
  });
}

/**
 * The resource's code is shown once its information is there; until then, or without a resource,
 * the field reads "-", even if `values.resource` is already set.
 */
const workingData = (values: DialogValues<UserStatusValues>) => [
  outputField({ id: "status-user", label: "zib.user", value: values.user }),
  userStatusInfoControl(values),
  textInput({ id: "user-role", label: "zib.userRole", data: values.userRole, readonly: true }),
  textInput({
    id: "resource",
    label: "zib.resource",
    preset: bound([values.resource, values.resourceInformation], (resource, information) =>
      hasResourceInformation(information) ? resource?.resourceCode : "-",
    ),
    readonly: true,
  }),
  textInput({ id: "login-time", label: "zib.loggedInSince", data: values.time, readonly: true }),
];
