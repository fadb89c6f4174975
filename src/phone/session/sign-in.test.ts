import { expect, test } from "vitest";
import {
  globalValues,
  localStorageValue,
  logoutAction,
  menuEntries,
  openMenu,
  setGlobalValues,
  setLocalStorageValues,
} from "#platform";
import { app as installed } from "#platform/app.ts";
import { textOf } from "#platform/models/bound.ts";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { LoginApi } from "#services/session/login-api.ts";
import { UserRoleApi } from "#services/session/user-role-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { type ScenarioOptions, yard } from "#yard";
import { tablet } from "../../tablet/tablet.ts";
import { phone } from "../phone.ts";

/** A page that has just been opened, and the terminal behind it. */
async function visit(options: ScenarioOptions = {}, definition = phone) {
  const backend = yard({ isSignedIn: false, ...options });
  const app = drive({ send: backend.send, definition });
  await app.open(definition.loginDialog);
  return {
    backend,
    app,
    async signIn(user: string, password = "password") {
      await app.type("user-name", user);
      await app.type("password", password);
      await app.tap("login");
    },
  };
}
const operations = (backend: ReturnType<typeof yard>) =>
  backend.log.splice(0).map(({ operation }) => operation);

test("a new user of two roles, neither with a free resource, gets to work as a checker", async () => {
  const { backend, app, signIn } = await visit({
    flags: ["VINVALIDATION"],
    change({ people, resources }) {
      people.push({ userName: "new", systemType: "YMT", roles: ["CHECKER", "DRIVER"] });
      for (const resource of resources) resource.user = "somebody";
    },
  });
  await signIn("new", "passwort");
  expect([app.front, app.toasts, app.control("user-name").data.value]).toEqual([
    "logindialog",
    ["co.loginFailed\nUser name or password is wrong"],
    "new",
  ]);

  const release = backend.next(HandlingUnitApi.getVinValidators).holds();
  await signIn("new");
  expect([app.isLocked, app.front]).toEqual([true, "logindialog"]);
  release();
  await app.settle();
  expect([app.isLocked, app.front]).toEqual([false, "login-user-dialog"]);
  expect(globalValues.vinValidators.value?.[0]).toEqual({ type: "MINLENGTH", value: "17" });
  expect(operations(backend).sort()).toEqual(
    ["login", "getAllPositions", "getReloadInfo", "getUserRoles", "getVinValidators"].sort(),
  );

  await app.choose("user-role", "DRIVER");
  expect(backend.sent(ResourceApi.getLoginResources)).toEqual([{ userrole: "DRIVER" }]);
  expect([app.toasts, app.control("login-action").isEnabled]).toEqual([
    ["zib.noFreeResourceAvailable"],
    false,
  ]);
  await app.choose("user-role", "CHECKER");
  const resource = app.control("resource");
  expect([resource.isReadonly, resource.data.value]).toEqual([true, undefined]);
  await app.tap("login-action");
  expect([app.front, backend.sent(LoginApi.loginResource)]).toEqual(["start-dialog", []]);

  expect(textOf(phone.appMenu(globalValues).header?.subtitle)).toBe("CHECKER");

  backend
    .next(ResourceApi.contextLogOut)
    .answers({ logoutResult: "DENIED", message: "Order 4711 open" });
  await app.run(openMenu());
  await app.tap("logout");
  expect(app.toasts.at(-1)).toBe("zib.logoutNotPossible|Order 4711 open");
  backend.next(ResourceApi.contextLogOut).answers({ message: "Hand over the keys first" });
  await app.run(openMenu());
  await app.tap("logout");
  expect([app.front, app.toasts]).toEqual(["start-dialog", ["Hand over the keys first"]]);
  await app.run(openMenu());
  await app.tap("logout");
  expect([app.dialogs, globalValues.userRole.value]).toEqual([["logindialog"], undefined]);
});

const builds = [
  ["phone", phone, "login-action"],
  ["tablet", tablet, "login-resource-action"],
] as const;

test.each(builds)("YZF, %s: a role and a location are enough", async (_, build, button) => {
  const change: ScenarioOptions["change"] = ({ catalogues }) =>
    catalogues.locations.push({ key: "EAST", code: "EAST", name: "Rail terminal" });
  const { backend, app, signIn } = await visit({ change }, build);
  backend.next(ResourceApi.getLoginLocations).fails();
  await signIn("yzf-chief");
  await app.refresh();
  expect([app.control(button).isEnabled, app.offered("user-role")]).toEqual([
    false,
    ["ALL", "CHECKER", "GATE"],
  ]);
  expect([app.chosen("location"), app.controls("resource")]).toEqual([["South terminal"], []]);
  expect(app.offered("location")[0]).toBe("Rail terminal"); // by its key
  await app.choose("user-role", "ALL");
  await app.tap(button);
  expect([app.front, localStorageValue("needsResource").value]).toEqual(["start-dialog", false]);
  expect(globalValues.userRole.value?.code).toBe("ALL");
  expect(backend.sent(ResourceApi.getLoginResources)).toEqual([]);
  expect(backend.sent(LoginApi.loginResource)).toEqual([]);
});

test.each(builds)("YZF, %s: nobody works where another one has worked before", async (_, build) => {
  const { backend, app, signIn } = await visit({}, build);
  await app.run(setLocalStorageValues({ userLocation: { key: "NORTH", name: "North terminal" } }));
  backend.next(ResourceApi.getLocationByUser).fails();
  await signIn("yzf-chief");
  expect(app.chosen("location")).toEqual([]);
});

test("the only role with the only free resource: profile and position follow, then the first order", async () => {
  const { backend, app, signIn } = await visit({
    change({ resources }) {
      for (const other of resources.slice(1)) other.user = "somebody";
    },
  });
  await signIn("driver");
  expect([app.chosen("user-role"), app.chosen("resource")]).toEqual([["DRIVER"], ["TRK-1"]]);
  await app.tap("login-action");
  expect([app.front, app.chosen("resource-profile")]).toEqual(["login-resource-dialog", ["TRUCK"]]);
  await app.choose("resource-position", "Lane B2");
  await app.tap("login-resource-action");
  expect(backend.sent(LoginApi.loginResource)).toEqual([
    { key: "TRK-1", request: { userRole: "DRIVER", position: "B2", profile: "TRUCK" } },
  ]);
  expect([app.dialogs, localStorageValue("needsResource").value]).toEqual([
    ["detailorderdialog"],
    true,
  ]);
});

test("tablet: role, resource, profile and position stand on one page", async () => {
  const { backend, app, signIn } = await visit({}, tablet);
  await signIn("driver");
  expect(app.control("login-resource-action").isEnabled).toBe(false);
  await app.choose("resource", "TRK-2");
  expect(app.controls("resource-profile")).toEqual([]);
  await app.choose("resource-position", "Lane A2");
  await app.tap("login-resource-action");
  expect(backend.sent(LoginApi.loginResource)).toEqual([
    { key: "TRK-2", request: { userRole: "DRIVER", position: "A2", profile: "TRUCK" } },
  ]);
  expect([app.front, globalValues.loginPosition.value?.code]).toEqual(["start-dialog", "A2"]);
});

test.each(builds)("%s: whoever signs in during a wait gets back into it", async (_, build) => {
  const wait = { reason: "GATE", position: "B1", remark: "", started: "2027-01-01T07:58:00Z" };
  const { app, signIn } = await visit(
    { change: ({ resources }) => Object.assign(resources[1]!, { wait }) },
    build,
  );
  await signIn("driver");
  await app.choose("resource", "TRK-2");
  if (build === phone) await app.tap("login-action");
  await app.choose("resource-position", "Lane A2");
  await app.tap("login-resource-action");
  expect(app.dialogs).toEqual(["end-wait-dialog"]);
});

test("another role: the resource of the one before must not log in, and the list can be read again", async () => {
  const { backend, app, signIn } = await visit({}, tablet);
  await signIn("chief");
  await app.choose("user-role", "DRIVER");
  await app.choose("resource", "TRK-2");
  await app.choose("resource-position", "Lane A2");
  backend.next(ResourceApi.getLoginResources).fails({ message: "Later" });
  await app.choose("user-role", "TECHNICIAN");
  expect([app.chosen("resource"), app.control("login-resource-action").isEnabled]).toEqual([
    [],
    false,
  ]);
  await app.refresh();
  expect([app.chosen("user-role"), app.offered("resource").length]).toEqual([["TECHNICIAN"], 1]);
});

test("a resource that somebody else has taken meanwhile is refused, and then offered no more", async () => {
  const { backend, app, signIn } = await visit({}, tablet);
  await signIn("chief");
  await app.choose("user-role", "DRIVER");
  await app.choose("resource", "TRK-2");
  await app.choose("resource-position", "Lane A2");
  backend.change(({ resources }) => {
    resources.find(({ resourceCode }) => resourceCode === "TRK-2")!.user = "somebody";
  });
  await app.tap("login-resource-action");
  expect([app.front, app.chosen("user-role"), app.chosen("resource-position")]).toEqual([
    "login-user-dialog",
    ["DRIVER"],
    ["Lane A2"],
  ]);
  expect([app.toasts.length, app.offered("resource")]).toEqual([1, ["TRK-1", "TRK-3"]]);
});

test.each(builds)(
  "%s: roles that can't be read keep nobody locked, and can be read again",
  async (_, build, button) => {
    const { backend, app, signIn } = await visit({}, build);
    localStorageValue("login.userRole").value = {
      code: "CHECKER",
      needsResource: false,
      roleAccessItems: [],
    };
    // The tablet asks for them before it opens the dialog, too.
    for (const _ of build === tablet ? [1, 2] : [1])
      backend.next(UserRoleApi.getUserRoles).fails({ message: "Later" });
    await signIn("checker");
    expect([app.front, app.isLocked, app.toasts]).toEqual(["login-user-dialog", false, ["Later"]]);
    expect(app.control(button).isEnabled).toBe(false);
    // Not with the role of whoever had the device before.
    expect(backend.sent(ResourceApi.getResourcePositions)).toEqual([]);
    await app.refresh();
    expect(app.control(button).isEnabled).toBe(true);
  },
);

test.each(builds)(
  "%s: settings and legal notice lead back to the choice of a role",
  async (_, build) => {
    const { app, signIn } = await visit({}, build);
    await signIn("driver");
    for (const entry of ["userPreferences", "legal-dialog"]) {
      await app.run(openMenu());
      await app.tap(entry);
      expect(app.dialogs).toHaveLength(2);
      await app.goBack();
      expect(app.front).toBe("login-user-dialog");
    }
  },
);

test("the menu offers no work before the resource is logged in", async () => {
  const { app, signIn } = await visit();
  await signIn("driver");
  await app.choose("resource", "TRK-2");
  await app.tap("login-action");
  await app.goBack();
  expect([menuEntries().value, globalValues.resource.value]).toEqual([[], undefined]);
});

test.each(builds)(
  "%s: a profile that must be chosen can't be passed by",
  async (_, build, button) => {
    const { backend, app, signIn } = await visit(
      {
        change({ resources }) {
          Object.assign(resources[0]!, { defaultProfile: undefined, forceProfileSelection: true });
        },
      },
      build,
    );
    const arrive = backend.next(ResourceApi.getResourceProfiles).holds();
    await signIn("driver");
    await app.choose("resource", "TRK-1");
    if (build === phone) await app.tap(button);
    await app.choose("resource-position", "Lane A2");
    const mayLogIn = () => app.control("login-resource-action").isEnabled;
    expect(mayLogIn()).toBe(false);
    arrive();
    await app.settle();
    expect(mayLogIn()).toBe(false);
    await app.choose("resource-profile", "FORKLIFT");
    expect(mayLogIn()).toBe(true);

    await app.refresh();
    expect([mayLogIn(), app.chosen("resource-profile")]).toEqual([true, ["FORKLIFT"]]);
    if (build === phone) await app.goBack();
    await app.refresh();
    expect(app.chosen("resource")).toEqual(["TRK-1"]);
  },
);

test.each(builds)(
  "%s: a resource that a colleague has taken is refused, and offered no more",
  async (_, build, button) => {
    const { backend, app, signIn } = await visit({}, build);
    await signIn("driver");
    await app.choose("resource", "TRK-2");
    if (build === phone) await app.tap(button);
    await app.choose("resource-position", "Lane A2");
    backend.terminal.resources[1]!.user = "somebody";
    await app.tap("login-resource-action");
    expect(app.toasts).toHaveLength(1);
    if (build === phone) await app.goBack();
    expect([app.offered("resource").includes("TRK-2"), app.control(button).isEnabled]).toEqual([
      false,
      false,
    ]);
  },
);

test("without a connection the form says so and keeps what was typed", async () => {
  const { backend, app, signIn } = await visit();
  backend.isReachable = false;
  await signIn("driver");
  expect([app.front, app.toasts, app.control("password").data.value]).toEqual([
    "logindialog",
    ["co.loginFailed\nbxl.connection.lost"],
    "password",
  ]);
  backend.isReachable = true;
  await app.tap("login");
  expect(app.front).toBe("login-user-dialog");
  expect([...(app.device.storage as Map<string, string>).values()].join()).not.toContain(
    "password",
  );
});

test("the device keeps the user's name for the next time, if he wants it", async () => {
  const { app, signIn } = await visit();
  for (const name of ["driver", undefined]) {
    if (!name) await app.type("remember-me", false);
    await signIn("driver");
    await app.run(logoutAction);
    expect(app.control("user-name").data.value).toBe(name);
  }
});

test.each([
  // hours so far, most that may be added, entered, may log in
  [100, 50, 99, false],
  [100, 50, 100, true],
  [100, 50, 151, true], // the field says so, the login stays possible
  [undefined, undefined, 0, true],
  [undefined, undefined, undefined, false],
])(
  "engine hours %s + %s: %s",
  async (currentEngineHours, deviationEngineHours, entered, isEnabled) => {
    const { backend, app, signIn } = await visit({
      change({ resources, roles }) {
        Object.assign(resources[1]!, { currentEngineHours, deviationEngineHours });
        roles[0]!.roleAccessItems.push({ key: "ZIB.ENTER_ENGINE_HOURS" });
      },
    });
    await signIn("driver");
    await app.choose("resource", "TRK-2");
    await app.tap("login-action");
    await app.choose("resource-position", "Lane A2");
    await app.tap("login-resource-action");
    expect([app.front, backend.sent(LoginApi.loginResource)]).toEqual(["engine-hours-dialog", []]);
    await app.type("engine-hours", entered);
    expect(app.control("zib.save-engine-hours").isEnabled).toBe(isEnabled);
    if (!isEnabled) return;
    await app.tap("zib.save-engine-hours");
    expect(backend.sent(LoginApi.loginResource)[0]?.request.engineHours).toBe(entered);
    expect(app.front).not.toBe("engine-hours-dialog");
  },
);

test("a connection check a minute, whatever dialog is in front and after a second login", async () => {
  const { backend, app, signIn } = await visit({ flags: ["CONNECTIONCHECK"] });
  for (const _ of [1, 2]) {
    await signIn("driver");
    await app.choose("resource", "TRK-2");
    await app.tap("login-action");
    backend.log.length = 0;
    await app.pass(55);
    expect(backend.sent(ResourceApi.connectionCheck)).toHaveLength(0);
    backend.next(ResourceApi.connectionCheck).fails();
    await app.pass(125);
    expect(backend.sent(ResourceApi.connectionCheck)).toHaveLength(3);
    await app.run(logoutAction);
  }
});

test("a resource that stands still: its user says what he waits for, every time", async () => {
  const { backend, app, signIn } = await visit();
  await signIn("driver");
  await app.choose("resource", "TRK-2");
  await app.tap("login-action");
  backend.next(ResourceApi.getAssignedOrders).fails({ message: "Later" });
  await app.run(setGlobalValues({ resourceDelay: "BEGIN" }));
  expect([app.front, app.toasts]).toEqual(["login-resource-dialog", ["Later"]]);
  await app.run(setGlobalValues({ resourceDelay: "BEGIN" }));
  expect([app.front, globalValues.resourceDelay.value]).toEqual([
    "start-waiting-dialog",
    undefined,
  ]);
});

test("three operations bring a checker to his menu, as docs/backend.md says", async () => {
  const { backend, app, signIn } = await visit();
  const { send } = installed.around;
  installed.around.send = (request) =>
    ["login", "getUserRoles", "getLoginResources"].includes(request.operation)
      ? send(request)
      : Promise.resolve({ failure: { message: "Not there yet" } });
  await signIn("checker");
  await app.tap("login-action");
  expect([app.front, app.toasts, backend.log.length]).toEqual(["start-dialog", [], 3]);
});
