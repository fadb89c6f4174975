/*
 * Checks the status dialog on screen and by the calls it sends: key figures, a change of position
 * or profile, and what a user without a resource or without rights sees. `driver` puts the role
 * and resource into the global values, as if the user had already signed in. The YZF test sets up
 * its own backend, because its changes must stay on the device.
 */
import { expect, test } from "vitest";
import { localStorageValue, setGlobalValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import type { Location } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { LoginApi } from "#services/session/login-api.ts";
import { yard } from "#yard";
import { StatusDialog } from "../openers.ts";

/**
 * `null` for the resource means a user who works without one, while leaving it out gives TRK-1.
 * The rights go to the app, where they decide which controls are built.
 */
async function driver({ resource = "TRK-1" as string | null, rights = [] as string[] } = {}) {
  const backend = yard({ resource, role: "ALL" });
  const app = drive({ send: backend.send, rights });
  const userRole = backend.terminal.roles.find(({ code }) => code === "ALL")!;
  // The dialog takes its role and resource from the global values, which the login would otherwise
  // have filled. They must be there before it opens.
  await app.run(
    setGlobalValues({ userRole, resource: resource ? { resourceCode: resource } : undefined }),
  );
  return { backend, app };
}
/**
 * Labels and values count from 0, so `figures(2)` shows "0" and "1" and a wrong order or offset
 * shows up in the text.
 */
const figures = (count: number) => ({
  kpis: Array.from({ length: count }, (_, index) => ({ label: `F${index}`, value: index })),
});

// Covers the limits of two rows of three: none, part of a row, and seven, of which six appear. In
// the last case the `null` leaves a gap, so "Third" keeps the id `kpi2` and doesn't move up to
// `kpi1`.
test.each([
  [figures(0), []],
  [figures(2), ["0", "1"]],
  [figures(7), ["0", "1", "2", "3", "4", "5"]],
  [{ kpis: [{ label: "First", value: 1 }, null, { label: "Third", value: 3 }] }, ["1", "3"]],
])("of %j the key figures %j are shown", async (information, shown) => {
  const { backend, app } = await driver();
  backend.next(ResourceApi.getUserInformation).answers(information);
  await app.open(StatusDialog);
  // Looks one index beyond the six that can be shown, so a seventh figure would be found.
  // `controls` gives an empty list for an id that isn't there, and `flatMap` drops it.
  const found = [0, 1, 2, 3, 4, 5, 6].flatMap((index) => app.controls(`kpi${index}`));
  expect(found.map((figure) => figure.shownText)).toEqual(shown);
});

test("a new position is sent at once; one that the office refuses is taken back", async () => {
  const { backend, app } = await driver();
  await app.open(StatusDialog);
  expect(app.control("resource").shownText).toBe("TRK-1");
  expect(backend.sent(ResourceApi.setContext)).toEqual([]); // a preset is no choice

  await app.choose("user-position-select", "Lane B2");
  expect(backend.resource?.position).toBe("B2");
  expect(app.control("user-position").shownText).toBe("Lane B2");
  expect(app.toasts).toEqual(["zib.user-status-dialog.save-user.toast.success.message"]);

  // Fails the next call alone. The select must then show "Lane B2" again, the position that the
  // backend last accepted, and not the refused "Lane A2".
  backend.next(ResourceApi.setContext).fails({ message: "Lane closed" });
  await app.choose("user-position-select", "Lane A2");
  expect(app.toasts).toEqual(["Lane closed"]);
  expect(app.control("user-position-select").shownText).toBe("Lane B2");
});

test("another profile logs the resource in anew, where it is and with what it has asked for before", async () => {
  const { backend, app } = await driver();
  // Stands for what was entered at the first login. The new request has to repeat it, or changing
  // the profile would lose the driver's name and the engine hours.
  const toldAtLogin = { driverName: "Kim", engineHours: 120 };
  await app.run(setGlobalValues({ toldAtLogin }));
  await app.open(StatusDialog);
  await app.choose("user-profile", "FORKLIFT");
  // Compares the whole list, so a second login would fail the test too. Position "A1" isn't chosen
  // here: it is where the resource already stands.
  expect(backend.sent(LoginApi.loginResource)).toEqual([
    {
      key: "TRK-1",
      request: { ...toldAtLogin, userRole: "ALL", position: "A1", profile: "FORKLIFT" },
    },
  ]);
});

test("who works without a resource has none, and who may not change anything sees no choice", async () => {
  const { app } = await driver({
    resource: null,
    rights: ["ZIB_STATUS_PROFILE_NO_CHANGE", "ZIB_STATUS_POSITION_NO_CHANGE"],
  });
  await app.open(StatusDialog);
  // The dash stands in for the missing resource. Both change controls are left out by their
  // rights, and opening the dialog raises no toast.
  expect(app.control("resource").shownText).toBe("-");
  expect([...app.controls("user-profile"), ...app.controls("user-position-select")]).toEqual([]);
  expect(app.toasts).toEqual([]);
});

// The same select serves here for locations. The choice is written to local storage under
// `userLocation`, and no `setContext` call may go out.
test("on a YZF system a user changes his location, which stays on the device", async () => {
  const backend = yard({ user: "yzf-chief" });
  const app = drive({ send: backend.send, connectionType: "YZF" });
  await app.open(StatusDialog);
  await app.choose("user-position-select", "North terminal");
  expect(localStorageValue<Location>("userLocation").value?.name).toBe("North terminal");
  expect(backend.sent(ResourceApi.setContext)).toEqual([]);
});
