/*
 * Signs people in and out and tells them who and where they are. The session holds the app, the
 * role and the key of the resource, while the resource holds its user, profile and position.
 * getUserRoles stores the app, takeRole the role, and loginResource ties the session and the
 * resource together. Signing out with open orders is put off, and the resource is marked for it.
 */
import type { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceCountApi } from "#services/resources/resource-count-api.ts";
import type { Resource } from "#services/resources/resources.ts";
import type { LoginApi } from "#services/session/login-api.ts";
import type { ReloadInfoApi } from "#services/session/reload-info-api.ts";
import type { UserRoleApi } from "#services/session/user-role-api.ts";
import { type Desk, findByCode, forbid, type Handlers, refuse } from "../desk.ts";
import { foreignRights } from "../first/people.ts";
import { leave } from "../moves.ts";
import { ordersOf, positionRecord, resourceRecord } from "../records.ts";
import type { Terminal, WorkResource, YardPosition } from "../terminal.ts";

/** Where people work: no shelves, docks or blocks as a whole. */
const isWorkplace = ({ use, type, virtual }: YardPosition) =>
  use !== "storage" && type !== "Block" && !virtual;
/**
 * Serves both the choice at sign-in and the later change of position, so the two offer the same
 * places.
 */
const workplaces = (_: unknown, { terminal }: Desk) =>
  terminal.positions.filter(isWorkplace).map(positionRecord);

function resourceCalled({ resources }: Terminal, code: string): WorkResource {
  return (
    resources.find(({ resourceCode }) => resourceCode === code) ??
    refuse(`Resource ${code} is unknown`)
  );
}

/** From here on the role decides what the user may do. */
function takeRole({ session }: Desk, role: string) {
  // Checked before the session changes, so after a refusal the earlier role still holds.
  if (!session.person.roles.includes(role)) forbid(`You do not have the role ${role}`);
  session.role = role;
}

/** What the sign-in needs to know of a resource. */
const choice = (resource: WorkResource): Resource => ({
  resourceCode: resource.resourceCode,
  defaultProfile: resource.defaultProfile,
  hideProfileSelection: resource.hideProfileSelection,
  forceProfileSelection: resource.forceProfileSelection,
  driver: resource.driver,
  currentEngineHours: resource.currentEngineHours,
  deviationEngineHours: resource.deviationEngineHours,
});

export const people = {
  LoginApi: {
    loginResource({ key, request }, desk) {
      const { terminal, session, resource: before } = desk;
      const resource = resourceCalled(terminal, key);
      // The same user may sign in again on a resource that is already theirs, for instance with
      // another profile.
      if (resource.user && resource.user !== session.person.userName)
        refuse(`${key} is in use by ${resource.user}`);
      // The role has to fit twice: here the resource must allow it, and in takeRole the person
      // must have it. Both come before the earlier resource is left, so a refused role does not
      // cost the user their place.
      if (!resource.roles.includes(request.userRole))
        refuse(`${request.userRole} does not work with ${key}`);
      takeRole(desk, request.userRole);
      // Signing in again on the same resource must not leave it, hence the comparison. Only a
      // change of resource gives up the old one.
      if (before && before !== resource) leave(desk, before);
      resource.user = session.person.userName;
      // Without a profile in the request the resource keeps the one it had.
      resource.profile = request.profile ?? resource.profile;
      if (request.position)
        resource.position = findByCode(terminal.positions, request.position, "Position").code;
      // Hours that are absent or 0 leave the stored figure alone.
      if (request.engineHours) resource.currentEngineHours = request.engineHours;
      session.resource = key;
    },
  } satisfies Handlers<typeof LoginApi>,

  UserRoleApi: {
    getUserRoles({ appIdentifier }, { terminal, session }) {
      // Has an effect beyond this request: orders.ts reads the app to decide whether orders with a
      // picking list are offered.
      session.app = appIdentifier;
      const foreign = foreignRights[session.person.systemType];
      return session.person.roles.map((code) => {
        const role = findByCode(terminal.roles, code, "Role");
        // Rights whose key matches the pattern for the person's system type are left out. The
        // filtered list goes into a copy of the role, so the terminal's own roles keep all their
        // rights.
        const roleAccessItems = role.roleAccessItems.filter(({ key }) => !foreign.test(key));
        return { ...role, roleAccessItems };
      });
    },
    setUserRole: ({ userRole }, desk) => takeRole(desk, userRole),
  } satisfies Handlers<typeof UserRoleApi>,

  ReloadInfoApi: {
    getReloadInfo: () => [
      { item: "AVAILABLEORDERS", time: 60 },
      { item: "PASSIGNEDORDERS", time: 60 },
      { item: "DELIVERYOVERVIEW", time: 300 },
    ],
  } satisfies Handlers<typeof ReloadInfoApi>,

  ResourceCountApi: {
    // Only the first location is reported, and it gets the count of all resources that have a
    // user. An empty catalogue gives an empty list.
    getNumberOfResourcesPerLocation: (_, { terminal }) => ({
      locations: terminal.catalogues.locations.slice(0, 1).map(({ code }) => ({
        code,
        resourceType: "TRUCK",
        count: terminal.resources.filter(({ user }) => user).length,
      })),
    }),
  } satisfies Handlers<typeof ResourceCountApi>,

  ResourceApi: {
    connectionCheck() {},
    getLoginResources({ userrole }, { terminal, session }) {
      const resources = terminal.resources.filter(({ roles }) => roles.includes(userrole));
      // Searched only among resources that allow the asked role. A user who already has one gets
      // just that one back, and the free ones are not listed.
      const assignedResource = resources.find(({ user }) => user === session.person.userName);
      return assignedResource
        ? { assignedResource: choice(assignedResource) }
        : { freeResources: resources.filter(({ user }) => !user).map(choice) };
    },
    getLoginLocations: (_, { terminal }) => terminal.catalogues.locations,
    getLocationByUser: (_, { terminal, session }) =>
      terminal.catalogues.locations.find(({ code }) => code === session.person.location) ?? null,
    // The profile names travel in the resourceCode field of the answer.
    getResourceProfiles: ({ resource }, { terminal }) =>
      resourceCalled(terminal, resource).profiles.map((resourceCode) => ({ resourceCode })),
    getResourcePositions: workplaces,
    getLoginPositions: workplaces,
    setContext({ contextRequest: { position } }, desk) {
      const { terminal, resource } = desk;
      // Looked up before the resource is considered, so an unknown position is refused even for a
      // user without a resource.
      const { code } = findByCode(terminal.positions, position, "Position");
      if (!resource) return {};
      resource.position = code;
      return { resourceInformation: resourceRecord(terminal, resource) };
    },
    getResourceInformation: (_, { terminal, resource }) =>
      resource ? resourceRecord(terminal, resource) : null,
    contextLogOut(_, desk) {
      const { terminal, resource } = desk;
      if (!resource) return { logoutResult: "NOW" };
      if (ordersOf(terminal, resource).length) {
        // With orders in hand the resource is only marked and not left, so the user can still
        // finish the work.
        resource.logsOutLater = true;
        return { logoutResult: "LATER" };
      }
      leave(desk, resource);
      return { logoutResult: "NOW" };
    },
    getUserInformation(_, desk) {
      const { terminal, session } = desk;
      const done = terminal.orders.filter(
        ({ status, resource }) =>
          status === "completed" && resource === desk.resource?.resourceCode,
      ).length;
      return {
        kpis: [
          { label: "Orders done", value: done },
          {
            label: "Orders open",
            value: desk.resource ? ordersOf(terminal, desk.resource).length : 0,
          },
          { label: "Role", value: session.role ?? "-" },
        ],
      };
    },
    // Accepts the client's log and keeps nothing of it.
    sendClientLog() {},
  } satisfies Handlers<typeof ResourceApi>,
};
