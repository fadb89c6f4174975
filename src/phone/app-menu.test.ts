import { expect, test, vi } from "vitest";
import {
  dialogView,
  globalValues,
  localStorageValue,
  menuEntries,
  openMenu,
  removeLocalStorageValues,
  setGlobalValues,
} from "#platform";
import { textOf } from "#platform/models/bound.ts";
import { type DriveOptions, drive } from "#platform/testing/drive.ts";
import { Refusal, ScriptedBackend } from "#platform/testing/script.ts";
import { AccessRight } from "#services/session/session.ts";
import { appMenu as tabletMenu } from "../tablet/app-menu.ts";
import { appMenu } from "./app-menu.ts";

vi.mock("./openers.ts", async (original) =>
  (await import("#library/shell/testing/named-dialogs.ts")).namedDialogs(await original()),
);
vi.mock("../tablet/openers.ts", async (original) =>
  (await import("#library/shell/testing/named-dialogs.ts")).namedDialogs(await original()),
);

/** With the menu open above a dialog. */
async function open(answers: Record<string, unknown>, options: Partial<DriveOptions> = {}) {
  const backend = new ScriptedBackend({ logout: null, ...answers });
  const app = drive({ send: backend.send, definition: { appMenu }, ...options });
  await app.run(removeLocalStorageValues("logout.request"));
  await app.open(() => dialogView({ id: "before", header: {} }));
  await app.run(openMenu());
  return Object.assign(app, { backend });
}
const shown = () => menuEntries().value.map(({ id }) => id);

test("entries follow the rights of the role", async () => {
  const rights: AccessRight[] = ["ZIB.ZJ.BEST_ORDER", "ZIB.YMT.TALLY", "ZIB.BREAK"];
  await open({}, { rights });
  expect(shown()).toEqual(["zj-next-order", "tally-in-out", "startbreak"]);
  await open({}, { rights: [...rights, "ZIB.START_FREELOADING"] });
  expect(shown()).toContain("start-free-loading");
  await open({}, { rights: ["ZIB.SEND_MESSAGE"], definition: { appMenu: tabletMenu } });
  expect(shown()).toEqual(["messages"]);
});

test("the menu marks the entry that has led here", async () => {
  const app = await open({}, { rights: ["ZIB.SEND_MESSAGE", "ZIB.CALL_CONTACT"] });
  const current = () =>
    menuEntries().value.flatMap(({ id }) => (app.control(id).get("isCurrent") ? [id] : []));
  expect(current()).toEqual([]);
  await app.tap("call-contact");
  await app.run(openMenu());
  expect(current()).toEqual(["call-contact"]);
});

test.each([
  ["phone", appMenu],
  ["tablet", tabletMenu],
])("every entry of the %s opens something, and none has the id of another", async (_, menu) => {
  const answers = {
    callOrder: {},
    getAssignedOrders: [],
    getAvailableOrders: { orders: [{ key: "1" }] },
    getResourceInformation: {},
  };
  const app = await open(answers, {
    rights: Object.values(AccessRight),
    definition: { appMenu: menu },
  });
  const ids = shown();
  expect(new Set(ids).size).toBe(ids.length);
  for (const id of ids) {
    await app.open(() => dialogView({ id: "before", header: {} }));
    await app.run(openMenu());
    await app.tap(id);
    expect([id, app.front !== "before" || !!app.popover]).toEqual([id, true]);
  }
  expect(app.errors).toEqual([]);
});

test.each([
  [[], "before"],
  [[{ key: "1" }], "OrderDetailDialog"],
])("the next order is refused: who has %j in hand gets back to it", async (orders, front) => {
  const answers = { callOrder: new Refusal("Not now"), getAssignedOrders: orders };
  const app = await open(answers, { rights: ["ZIB.ZJ.BEST_ORDER"] });
  await app.tap("zj-next-order");
  expect([app.front, app.toasts]).toEqual([front, ["Not now"]]);
});

test("no available orders: the tap asks, and says so", async () => {
  const app = await open(
    { getAvailableOrders: { orders: [] } },
    { rights: ["ZIB.ZJ.BEST_ORDER", "ZIB.START_FREELOADING"] },
  );
  expect(app.backend.sent("getAvailableOrders")).toEqual([]);
  await app.tap("start-free-loading");
  expect([app.front, app.toasts]).toEqual(["before", ["zib.noOrders"]]);
});

test.each<[answer: unknown, dialog: string, toasts: string[], isLater?: boolean]>([
  [null, "logindialog", []],
  [{}, "logindialog", []],
  [{ logoutResult: "NOW" }, "logindialog", []],
  [{ logoutResult: "LATER" }, "before", ["zib.logoutLater"], true],
  [
    { logoutResult: "DENIED", message: "Order 4711 open" },
    "before",
    ["zib.logoutNotPossible|Order 4711 open"],
  ],
  [{ logoutResult: "NEVER" }, "before", ["zib.logoutNotPossible|"]],
  [new Refusal("Try again"), "before", ["Try again"]],
])("logout answered with %j", async (answer, dialog, toasts, isLater) => {
  for (const menu of [appMenu, tabletMenu]) {
    const app = await open({ contextLogOut: answer }, { definition: { appMenu: menu } });
    await app.tap("logout");
    expect([app.front, app.toasts, app.isLocked]).toEqual([dialog, toasts, false]);
    // The phone signs out by itself after the last order.
    expect(localStorageValue("logout.request").value).toBe(menu === appMenu ? isLater : undefined);
  }
});

test("the header tells who works as what, and nothing of him after the logout", async () => {
  const app = await open({ contextLogOut: null });
  const role = { code: "DRIVER", needsResource: true, roleAccessItems: [] };
  const lines = () => appMenu(globalValues).header!.subtitle;
  await app.run(setGlobalValues({ resource: { resourceCode: "TRK-1" } }));
  expect(textOf(lines())).toBe("TRK-1");
  await app.run(setGlobalValues({ userRole: role }));
  expect(textOf(lines())).toBe("TRK-1\nDRIVER");
  await app.tap("logout");
  expect(textOf(lines())).toBe("");
});
