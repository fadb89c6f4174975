import { expect, test } from "vitest";
import { globalValues, localStorageValue, roleAccessItemsModel } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { UserRoleApi } from "#services/session/user-role-api.ts";
import { yard } from "#yard";
import { SelectProfileDialog } from "../openers.ts";

function driver() {
  const backend = yard({ resource: "TRK-2" });
  return { backend, app: drive({ send: backend.send }) };
}
test("a refused role changes nothing; an accepted one holds for menu, rights and updates", async () => {
  const { backend, app } = driver();
  await app.open(SelectProfileDialog);
  backend.next(UserRoleApi.setUserRole).fails({ message: "Not today" });
  await app.tap("CHECKER");
  expect([app.toasts, app.front]).toEqual([["Not today"], "selectProfile"]);
  expect(roleAccessItemsModel().value).toEqual([]);

  await app.tap("CHECKER");
  expect(app.front).toBe("loginResource-dialog");
  expect(globalValues.userRole.value?.code).toBe("CHECKER");
  expect(localStorageValue("needsResource").value).toBe(false);
  expect(roleAccessItemsModel().value.map(({ key }) => key)).toContain("ZIB.YMT.STOCKCHECK");
});

test.each([
  // status as the backend writes it, where the user goes on
  ["Paused", "end-break-dialog"],
  ["BUSY", "assignedordersdialog"],
  ["WAITING", "start-dialog"],
  [undefined, "start-dialog"],
])("after the choice of a position a resource that is %s leads to %s", async (status, dialog) => {
  const { backend, app } = driver();
  await app.open(SelectProfileDialog);
  await app.tap("DRIVER");
  expect(app.control("submit").isEnabled).toBe(false);
  // The role wants a resource, and he has none: nobody may sign him out for it.
  expect(localStorageValue("needsResource").value).toBe(false);
  await app.choose("positions", "A2");
  backend
    .next(ResourceApi.setContext)
    .answers(status ? { resourceInformation: { resourceStatus: status as never } } : {});
  await app.tap("submit");
  expect(backend.sent(ResourceApi.setContext)).toEqual([{ contextRequest: { position: "A2" } }]);
  expect(app.front).toBe(dialog);
});
