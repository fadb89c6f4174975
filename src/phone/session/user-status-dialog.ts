import { userOnMap } from "#library/map-features.ts";
import { positionSelect } from "#library/selects.ts";
import { isYzfSystem } from "#library/session/session-values.ts";
import {
  hasResourceInformation,
  keyFigures,
  loginTimeField,
  mayChangeStatus,
  prepareUserStatusObservers,
  prepareUserStatusValues,
  resourceField,
  saveUserStatusAction,
  statusChangeControls,
  type UserStatusValues,
  userRoleField,
  userStatusInfoControl,
  userStatusReads,
} from "#library/session/user-status.ts";
import {
  actionBar,
  bound,
  type Control,
  column,
  connectionTypeModel,
  type DialogValues,
  type DialogView,
  dialogView,
  gpsLocation,
  hasAccessRight,
  mapView,
  type Nothing,
  type RoleAccessItem,
  roleAccessItemsModel,
  row,
  splitLayout,
  tabView,
  textInput,
  textLabel,
} from "#platform";

type Values = DialogValues<UserStatusValues>;
type Rights = readonly RoleAccessItem[];

/** Who works here, how far he has come today, and where he is. */
export function UserStatusDialog(values: Values): DialogView {
  prepareUserStatusValues(values);
  prepareUserStatusObservers(values);
  return dialogView({
    id: "user-status-dialog",
    reads: userStatusReads(values),
    header: { title: "zib.dialog.userStatus.title" },
    content: bound([roleAccessItemsModel()], (rights) => {
      const figures = [
        textLabel({ id: "user-kpis", text: "zib.currentKpis" }),
        column({
          content: bound([values.userInformation], (information) =>
            keyFigures(information, 0, { scaleItems: true }),
          ),
        }),
        textLabel({ id: "user-data", text: "zib.currentUserData" }),
      ];
      if (!hasAccessRight(rights, "ZIB.USER_STATUS.MAP"))
        return [...figures, ...userData(values, rights)];
      return splitLayout({
        fixedContentTop: column({ content: figures }),
        content: tabView({
          tabs: [
            { id: "user-data-tab", title: "zib.userData", content: userData(values, rights) },
            { id: "map-tab", title: "zib.map", content: userMap(values) },
          ],
        }),
      });
    }),
    footer: bound(
      [roleAccessItemsModel(), connectionTypeModel()],
      // A location holds at once.
      (rights, type) => mayChangeStatus(rights) && !isYzfSystem(type) && saveBar(values),
    ),
  });
}

const userData = (values: Values, rights: Rights): (Control | Nothing)[] => [
  row({
    content: [
      textInput({ id: "user-name", label: "zib.user", data: values.user, readonly: true }),
      loginTimeField(values),
    ],
  }),
  row({ content: [userRoleField(values), resourceField(values)] }),
  userStatusInfoControl(values),
  ...statusChangeControls(values, rights),
];

const userMap = ({ positions, selectedPosition, resourceInformation }: Values): Control =>
  column({
    fullsize: true,
    content: [
      positionSelect({
        id: "map-tab-resource-location",
        label: "zib.position",
        sheetTitle: "zib.position",
        items: positions,
        data: selectedPosition,
        hidden: bound([resourceInformation], (information) => !hasResourceInformation(information)),
      }),
      textLabel({ id: "user-gps", text: "zib.lastGpsPosition" }),
      mapView({
        id: "user-location-map",
        keepPositionAfterUpdate: true,
        features: bound([gpsLocation()], (position) => userOnMap(position?.coords)),
      }),
    ],
  });

const saveBar = (values: Values): Control => {
  const { selectedPosition, resourceInformation, selectedProfile, actualProfile } = values;
  return actionBar({
    id: "save-user-bar",
    actions: [
      {
        id: "save-user",
        label: "zib.user-status-dialog.save-user.button.label",
        primary: true,
        isEnabled: bound(
          [selectedPosition, resourceInformation, selectedProfile, actualProfile],
          (position, information, profile, actual) =>
            (position && position !== information?.lastPosition) ||
            (profile && profile.resourceCode !== actual?.resourceCode),
        ),
        disabledDescription: "form.unchanged",
        action: saveUserStatusAction(values),
      },
    ],
  });
};
