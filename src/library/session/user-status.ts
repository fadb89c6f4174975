// Who works as what and where, and how he changes it.
import {
  type Action,
  type BackendRequest,
  bound,
  type Control,
  callbackAction,
  connectionTypeModel,
  type DialogValues,
  formatDateTime,
  globalValues,
  hasAccessRight,
  type Layout,
  localStorageValue,
  modelOf,
  type Nothing,
  observe,
  type RoleAccessItem,
  reportFailure,
  requestModel,
  row,
  runRequest,
  select,
  setDialogValue,
  showToast,
  textInput,
  userNameModel,
  whileMissing,
} from "#platform";
import type { Location, Position } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type {
  Profile,
  Resource,
  ResourceInformation,
  UserInformation,
} from "#services/resources/resources.ts";
import { LoginApi } from "#services/session/login-api.ts";
import { displayNameOf, formatDisplayName } from "../formatters.ts";
import { catalogueSelect, positionSelect } from "../selects.ts";
import { isYzfSystem } from "./session-values.ts";

export interface UserStatusValues {
  /** A choice is sent at once; else with the dialog's own button. */
  changeDirectly?: boolean;
  user: string;
  /** Since when he is signed in. */
  time: string;
  userRole: string;
  resource?: Resource;
  resourceInformation?: ResourceInformation | null;
  userInformation?: UserInformation;
  positions?: Position[];
  selectedPosition?: Position;
  profiles?: Profile[];
  /** The one in force. */
  actualProfile?: Profile;
  selectedProfile?: Profile;
  /** On a YZF system only. */
  locations?: Location[];
  selectedLocation?: Location;
}
type Values = DialogValues<UserStatusValues>;
type Rights = readonly RoleAccessItem[];

export function prepareUserStatusValues(values: Values) {
  const { resource, userRole } = globalValues;
  const userrole = userRole.member("code");
  const signedInSince = globalValues.workStart.value;
  values.user = userNameModel();
  values.time = modelOf(formatDateTime(signedInSince));
  values.userRole = modelOf(displayNameOf(userRole.value));
  values.resource = resource;
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}));
  values.userInformation = requestModel(ResourceApi.getUserInformation({}));
  values.positions = requestModel(ResourceApi.getResourcePositions({ userrole }));
  values.locations = requestModel(ResourceApi.getLoginLocations({}), {
    dependsOn: [connectionTypeModel()],
    loadDataCondition: isYzfSystem,
  });
  values.profiles = requestModel(
    ResourceApi.getResourceProfiles({ userrole, resource: resource.member("resourceCode") }),
    { dependsOn: [resource], loadDataCondition: (working) => working },
  );
  values.selectedLocation = localStorageValue<Location>("userLocation");
}

export function prepareUserStatusObservers(values: Values) {
  const { selectedPosition } = values;
  let before: Position | undefined;
  observe([values.resourceInformation], (information) => {
    const now = information?.lastPosition;
    // Whoever has chosen another one, and not saved it yet, keeps his choice.
    const isUntouched = [before?.code, now?.code].includes(selectedPosition.value?.code);
    before = now;
    return isUntouched && setDialogValue(selectedPosition, now);
  });
  observe([values.profiles], (profiles) => {
    const [only, ...others] = profiles ?? [];
    return (
      !others.length && [
        setDialogValue(values.actualProfile, only),
        setDialogValue(values.selectedProfile, only),
      ]
    );
  });
}

/** For `reads`. */
export const userStatusReads = (values: Values) => [
  values.resourceInformation,
  values.userInformation,
  ...[values.positions, values.locations, values.profiles].map(whileMissing),
];

export const hasResourceInformation = (information: ResourceInformation | null | undefined) =>
  !!information?.resourceStatus;

// ---- What it says

/** Three of them, from `first` on. */
export function keyFigures(
  information: UserInformation | undefined,
  first = 0,
  layout: Layout = {},
): Control {
  const kpis = information?.kpis ?? [];
  return row({
    ...layout,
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
export const loginTimeField = ({ time }: Values): Control =>
  textInput({ id: "login-time", label: "zib.loggedInSince", data: time, readonly: true });
export const userRoleField = ({ userRole }: Values): Control =>
  textInput({ id: "user-role", label: "zib.userRole", data: userRole, readonly: true });
export const resourceField = ({ resource, resourceInformation }: Values): Control =>
  textInput({
    id: "resource",
    label: "zib.resource",
    preset: bound([resource, resourceInformation], (working, information) =>
      hasResourceInformation(information) ? working?.resourceCode : "-",
    ),
    readonly: true,
  });
export const userStatusInfoControl = ({ resourceInformation }: Values): Control =>
  textInput({
    id: "user-position",
    label: "zib.yourPosition",
    preset: bound([resourceInformation], (information) =>
      formatDisplayName(information?.lastPosition),
    ),
    readonly: true,
  });

// ---- What can be changed

const changeProfileControl = (values: Values): Control =>
  select<Profile>({
    id: "user-profile",
    label: "zib.myProfile",
    items: values.profiles,
    title: "resourceCode",
    data: values.selectedProfile,
    hidden: bound([values.profiles], (profiles) => !profiles?.length),
    onSelect: () => sendDirectly(values),
  });

/** People of a YZF system are in a location, all others at a position. */
const changePositionControl = (values: Values): Control => {
  const field = { id: "user-position-select", label: "zib.myPosition" };
  return isYzfSystem(connectionTypeModel().value)
    ? catalogueSelect<Location>({
        ...field,
        items: values.locations,
        data: values.selectedLocation,
        onSelect: tellSaved, // it is kept on the device
      })
    : positionSelect({
        ...field,
        items: values.positions,
        data: values.selectedPosition,
        onSelect: () => sendDirectly(values),
      });
};

/** What the role may change. */
export const statusChangeControls = (values: Values, rights: Rights): (Control | Nothing)[] => [
  mayChangeProfile(rights) && changeProfileControl(values),
  mayChangePosition(rights) && changePositionControl(values),
];
export const mayChangeStatus = (rights: Rights) =>
  mayChangeProfile(rights) || mayChangePosition(rights);
const mayChangeProfile = (rights: Rights) =>
  !hasAccessRight(rights, "ZIB_STATUS_PROFILE_NO_CHANGE");
const mayChangePosition = (rights: Rights) =>
  !hasAccessRight(rights, "ZIB_STATUS_POSITION_NO_CHANGE");

const tellSaved = showToast({
  message: "zib.user-status-dialog.save-user.toast.success.message",
});
const sendDirectly = (values: Values) =>
  values.changeDirectly.value && saveUserStatusAction(values, takeBack(values));
/** What the backend has refused must not look as if it held. */
const takeBack = ({
  actualProfile,
  selectedProfile,
  selectedPosition,
  resourceInformation,
}: Values): Action => [
  setDialogValue(selectedProfile, actualProfile),
  setDialogValue(selectedPosition, resourceInformation.member("lastPosition")),
];

export const saveUserStatusAction = (values: Values, onError?: Action): Action =>
  callbackAction(() => {
    const request = statusChange(values);
    const hasSaved = [setDialogValue(values.actualProfile, values.selectedProfile), tellSaved];
    if (!request) return hasSaved;
    return runRequest({
      request,
      onSuccess: hasSaved,
      onError: onError && ((failure) => [reportFailure(failure), onError]),
    });
  });

function statusChange(values: Values): BackendRequest<unknown> | undefined {
  const { resource, userRole, toldAtLogin } = globalValues;
  const { actualProfile, selectedProfile, selectedPosition, resourceInformation } = values;
  const position = selectedPosition.member("code");
  const profile = selectedProfile.member("resourceCode");
  if (profile.value && profile.value !== actualProfile.value?.resourceCode)
    return LoginApi.loginResource({
      key: resource.member("resourceCode"),
      request: {
        ...toldAtLogin.value,
        userRole: userRole.member("code"),
        position,
        profile,
      },
    });
  if (position.value && position.value !== resourceInformation.value?.lastPosition?.code)
    return ResourceApi.setContext({ contextRequest: { position } });
}
