import { expect, test } from "vitest";
import { type MapFeature, setGlobalValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { UserStatusDialog } from "../openers.ts";

async function open(rights: AccessRight[], resource: string | null = "TRK-1") {
  const backend = yard({ resource, role: "ALL" });
  const figures = [{ label: "First", value: 1 }, null, ..."345"].map((one) =>
    typeof one === "string" ? { label: one, value: one } : one,
  );
  backend.next(ResourceApi.getUserInformation).answers({ kpis: figures });
  const app = drive({ send: backend.send, rights });
  const userRole = backend.terminal.roles.find(({ code }) => code === "ALL")!;
  const working = resource ? { resourceCode: resource } : undefined;
  await app.run(setGlobalValues({ userRole, resource: working }));
  await app.open(UserStatusDialog);
  return { backend, app };
}

test("a new position is saved with the button, which then rests", async () => {
  const { backend, app } = await open([]);
  expect([0, 1, 2, 3].map((index) => app.controls(`kpi${index}`).length)).toEqual([1, 0, 1, 0]);
  expect([app.textIn("resource"), app.control("save-user").isEnabled]).toEqual(["TRK-1", false]);
  await app.choose("user-position-select", "Lane B2");
  await app.tap("save-user");
  expect(backend.resource?.position).toBe("B2");
  expect([app.textIn("user-position"), app.control("save-user").isEnabled]).toEqual([
    "Lane B2",
    false,
  ]);
});

test("a refused position stays chosen, beside the one that the office has given meanwhile", async () => {
  const { backend, app } = await open([]);
  await app.choose("user-position-select", "Lane B2");
  backend.resource!.position = "A2";
  backend.next(ResourceApi.setContext).fails({ message: "B2 is closed" });
  await app.tap("save-user");
  expect([app.toasts, app.textIn("user-position"), app.chosen("user-position-select")]).toEqual([
    ["B2 is closed"],
    "Lane A2",
    ["Lane B2"],
  ]);
});

test("with the right to it the user sees himself on a map", async () => {
  const { app } = await open(["ZIB.USER_STATUS.MAP"]);
  await app.openTab("map-tab");
  expect(app.control("map-tab-resource-location").isHidden).toBe(false);
  const features = (): MapFeature[] => app.control("user-location-map").get("features");
  expect(features()).toEqual([]);
  await app.moveTo(54.1, 7.95);
  expect(features()).toMatchObject([{ kind: "point", latitude: 54.1, longitude: 7.95 }]);
});

test("who may change nothing has no button, and without a resource there is no position to choose", async () => {
  const { app } = await open(
    ["ZIB.USER_STATUS.MAP", "ZIB_STATUS_PROFILE_NO_CHANGE", "ZIB_STATUS_POSITION_NO_CHANGE"],
    null,
  );
  expect([app.textIn("resource"), app.controls("save-user"), app.controls("user-profile")]).toEqual(
    ["-", [], []],
  );
  await app.openTab("map-tab");
  expect(app.controls("map-tab-resource-location")).toEqual([]);
});
