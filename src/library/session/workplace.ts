// What a user chooses after the sign-in: role, resource or location, profile and position. For both builds.
import {
  type Action,
  appIdentifierModel,
  bound,
  type Control,
  type ControlOptions,
  connectionTypeModel,
  type DataModel,
  type DialogValues,
  localStorageValue,
  observe,
  removeLocalStorageValues,
  requestModel,
  runRequest,
  select,
  setDialogValue,
  setLocalStorageValues,
  showToast,
} from "#platform";
import type { Location, Position } from "#services/master-data/positions.ts";
import { type LoginResourcesAnswer, ResourceApi } from "#services/resources/resource-api.ts";
import type { Profile, Resource } from "#services/resources/resources.ts";
import { LoginApi } from "#services/session/login-api.ts";
import type { UserRole } from "#services/session/session.ts";
import { UserRoleApi } from "#services/session/user-role-api.ts";
import { catalogueSelect, positionSelect } from "../selects.ts";
import { isYzfSystem } from "./session-values.ts";

type Chosen<T> = T | null | undefined;

/** On a YZF system nobody works as a resource. */
export const worksAsResource = (role: Chosen<UserRole>, systemType: string | undefined): boolean =>
  !!role?.needsResource && !isYzfSystem(systemType);

// ---- Role, and with it a resource or a location

export interface WorkplaceValues {
  userRoles?: UserRole[];
  selectedUserRole?: UserRole | null;
  /** Of the chosen role. */
  loginResourceResponse?: LoginResourcesAnswer;
  selectedResource?: Resource | null;
  locations?: Location[];
  selectedLocation?: Location | null;
}

export function prepareWorkplace(values: DialogValues<WorkplaceValues>) {
  const { selectedResource, loginResourceResponse } = values;
  const systemType = connectionTypeModel();
  values.userRoles = requestModel(
    UserRoleApi.getUserRoles({ appIdentifier: appIdentifierModel() }),
  );
  values.selectedLocation = localStorageValue("userLocation");

  // Who has several roles chooses anew each time: the one on the device may be another user's. Read again, they leave
  // him his choice.
  observe(
    [values.userRoles, values.selectedUserRole],
    (roles, chosen) =>
      !roles?.some(({ code }) => code === chosen?.code) &&
      setDialogValue(values.selectedUserRole, onlyOne(roles ?? [])),
  );
  observe([values.selectedUserRole], (role) => setLocalStorageValues({ "login.userRole": role }));
  observe([systemType], (type) =>
    isYzfSystem(type)
      ? [
          setDialogValue(values.locations, ResourceApi.getLoginLocations({})),
          setDialogValue(values.selectedLocation, undefined), // the one on the device may be another user's
          setDialogValue(values.selectedLocation, ResourceApi.getLocationByUser({})),
        ]
      : removeLocalStorageValues("userLocation"),
  );
  observe([values.selectedUserRole, systemType], (role, type) => [
    // The resource of the role before must not log in while the new list is on its way.
    setDialogValue(selectedResource, undefined),
    !isYzfSystem(type) &&
      setDialogValue(
        loginResourceResponse,
        role ? ResourceApi.getLoginResources({ userrole: role.code }) : undefined,
      ),
  ]);
  observe([loginResourceResponse, values.selectedUserRole], (answer, role) => {
    if (!answer || !role?.needsResource) return;
    const offered = offeredResources(answer);
    const chosen = selectedResource.value?.resourceCode;
    return [
      !offered.length && showToast({ message: "zib.noFreeResourceAvailable", type: "ERROR" }),
      setDialogValue(
        selectedResource,
        offered.find(({ resourceCode }) => resourceCode === chosen) ?? onlyOne(offered),
      ),
    ];
  });
  observe([selectedResource], (resource) => setLocalStorageValues({ "login.resource": resource }));
}

const offeredResources = ({ assignedResource, freeResources = [] }: LoginResourcesAnswer) =>
  assignedResource ? [assignedResource] : freeResources;
const onlyOne = <Item>([first, ...others]: readonly Item[]) => (others.length ? undefined : first);

/** For `reads`. */
export const workplaceReads = (values: DialogValues<WorkplaceValues>) => [
  values.userRoles,
  values.loginResourceResponse,
  values.locations,
  values.selectedLocation,
];

const isYzf = bound([connectionTypeModel()], isYzfSystem);

export const userRoleSelect = ({
  userRoles,
  selectedUserRole,
}: DialogValues<WorkplaceValues>): Control =>
  select({
    id: "user-role",
    label: "zib.myUserRole",
    sheetTitle: "zib.userRole",
    items: userRoles,
    noDataText: "zib.dialog.missing-rights-dialog.error.subtitle",
    title: "code",
    data: selectedUserRole,
    required: true,
    hidden: bound(
      [userRoles, isYzf],
      (roles, onlyLocations) => onlyLocations && roles?.length === 1,
    ),
  });

/** `namesAssigned`: a resource that the office has assigned is called so, and can't be changed. */
export function resourceSelect(
  values: DialogValues<WorkplaceValues>,
  { namesAssigned }: { namesAssigned?: boolean } = {},
): Control {
  const assigned = values.loginResourceResponse.member("assignedResource");
  const isNeeded = values.selectedUserRole.member("needsResource");
  return select({
    id: "resource",
    label: bound([assigned], (one) =>
      one && namesAssigned ? "zib.assignedResource" : "zib.freeResource",
    ),
    sheetTitle: "zib.resource",
    items: bound([values.loginResourceResponse], (answer) => answer && offeredResources(answer)),
    title: "resourceCode",
    data: values.selectedResource,
    required: isNeeded,
    readonly: bound([isNeeded, assigned], (needed, one) => !needed || (!!one && namesAssigned)),
    hidden: isYzf,
  });
}

export const locationSelect = ({
  locations,
  selectedLocation,
}: DialogValues<WorkplaceValues>): Control =>
  catalogueSelect({
    id: "location",
    label: "zib.location",
    sheetTitle: "zib.location",
    items: locations,
    title: ({ name }) => name,
    description: "key",
    sortedBy: ({ key }) => key,
    data: selectedLocation,
    required: true,
    hidden: bound([isYzf], (onlyLocations) => !onlyLocations),
  });

// ---- How the resource works: profile and position

export interface ResourceLoginValues {
  profiles?: Profile[];
  /** The same, but nothing while those of another resource are on their way. */
  knownProfiles?: Profile[];
  selectedProfile?: Profile | null;
  positions?: Position[];
  selectedPosition?: Position | null;
}
const asksForProfile = (profiles: Chosen<Profile[]>, resource: Chosen<Resource>) =>
  !!resource && !resource.hideProfileSelection && (profiles?.length ?? 0) > 1;

/** The resource's own, or the only one where there must be one. */
export function defaultProfile(
  resource: Chosen<Resource>,
  profiles: Chosen<Profile[]>,
): Profile | undefined {
  if (!resource || resource.hideProfileSelection) return undefined;
  const { defaultProfile: own, forceProfileSelection } = resource;
  return own ?? (forceProfileSelection ? onlyOne(profiles ?? []) : undefined);
}
/** Where the user began the last time, if that is offered, else the only position. */
export const getDefaultPosition = (
  positions: readonly Position[],
  last: Chosen<Position>,
): Position | undefined => positions.find(({ code }) => code === last?.code) ?? onlyOne(positions);

export function prepareResourceLogin(
  values: DialogValues<ResourceLoginValues>,
  role: DataModel<Chosen<UserRole>>,
  resource: DataModel<Chosen<Resource>>,
) {
  const userrole = role.member("code") as DataModel<string>;
  const resourceCode = resource.member("resourceCode") as DataModel<string>;
  values.profiles = requestModel(
    ResourceApi.getResourceProfiles({ userrole, resource: resourceCode }),
    { dependsOn: [resource], loadDataCondition: (one) => one, fallbackValue: [] },
  );
  values.positions = requestModel(ResourceApi.getResourcePositions({ userrole }), {
    dependsOn: [role],
    loadDataCondition: (one) => one,
  });
  values.selectedPosition = localStorageValue("login.position");

  observe(
    [resourceCode, resource],
    (_, one) => [
      setDialogValue(values.knownProfiles, undefined),
      setDialogValue(values.selectedProfile, defaultProfile(one, undefined)),
    ],
    { atStart: true },
  );
  observe([values.profiles, resource, values.selectedProfile], (profiles, one, chosen) => [
    setDialogValue(values.knownProfiles, profiles),
    // Read again, the list leaves the user his choice.
    !profiles?.some((profile) => profile.resourceCode === chosen?.resourceCode) &&
      setDialogValue(values.selectedProfile, defaultProfile(one, profiles)),
  ]);
  observe([values.positions, values.selectedPosition], (positions, last) =>
    setDialogValue(values.selectedPosition, positions && getDefaultPosition(positions, last)),
  );
}

/** For `reads`. */
export const resourceLoginReads = (values: DialogValues<ResourceLoginValues>) => [
  values.profiles,
  values.positions,
];

export const profileSelect = (
  { profiles, selectedProfile }: DialogValues<ResourceLoginValues>,
  resource: DataModel<Chosen<Resource>>,
): Control =>
  select({
    id: "resource-profile",
    label: "zib.yourProfile",
    sheetTitle: "zib.profile",
    items: profiles,
    title: "resourceCode",
    data: selectedProfile,
    required: resource.member("forceProfileSelection"),
    hidden: bound([profiles, resource], (offered, one) => !asksForProfile(offered, one)),
  });
export const startPositionSelect = (
  { positions, selectedPosition }: DialogValues<ResourceLoginValues>,
  { hidden }: Pick<ControlOptions, "hidden"> = {},
): Control =>
  positionSelect({
    hidden,
    id: "resource-position",
    label: "zib.myCurrentPosition",
    sheetTitle: "zib.sheetTitle.position",
    items: positions,
    data: selectedPosition,
    required: true,
  });

// ---- Logging it in

export interface ResourceLogin {
  userRole: UserRole;
  resource: Resource;
  position: Position;
  profile?: Profile | null;
  driverName?: string | null;
  engineHours?: number;
}
/** All that the resource asks for; nothing while something is missing. */
export const resourceLogin = (
  { knownProfiles, selectedProfile, selectedPosition }: DialogValues<ResourceLoginValues>,
  userRole: DataModel<Chosen<UserRole>>,
  chosenResource: DataModel<Chosen<Resource>>,
) =>
  bound(
    [userRole, chosenResource, selectedPosition, selectedProfile, knownProfiles],
    (role, resource, position, profile, offered): ResourceLogin | undefined => {
      if (!role || !resource || !position) return undefined;
      const { forceProfileSelection, hideProfileSelection } = resource;
      const mustChoose = forceProfileSelection && !hideProfileSelection;
      const isProfileMissing = mustChoose && !profile && (!offered || offered.length > 1);
      return isProfileMissing ? undefined : { userRole: role, resource, position, profile };
    },
  );

export const loginResource = (
  { userRole, resource, position, profile, driverName, engineHours }: ResourceLogin,
  onSuccess: Action,
): Action =>
  runRequest({
    request: LoginApi.loginResource({
      key: resource.resourceCode,
      request: {
        userRole: userRole.code,
        position: position.code,
        profile: profile?.resourceCode,
        driverName: driverName || undefined,
        engineHours,
      },
    }),
    onSuccess,
  });
