/*
 * Plays breaks and waits through the real dialogs against a simulated backend. A test opens a
 * dialog, works its controls by their ids and compares the screen with what the backend holds. The
 * driver ties the two together, so a change in the backend reaches the open dialog as an update.
 */
import { expect, test } from "vitest";
import { localStorageValue, openPopover } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { yard } from "#yard";
import { ChangePositionDialog, EndWaitDialog, startBreakPopover } from "../openers.ts";

function driver(rights: string[] = []) {
  const backend = yard({ resource: "TRK-2" });
  const app = drive({ send: backend.send, rights });
  // Without this link the app would hear nothing of changes that the backend makes. `void` drops
  // the promise, so nothing waits here for the push to finish.
  backend.onUpdate((entity, id) => void app.push(entity, id));
  return { backend, app };
}

test("a break begins above any dialog, and a refused one can be tried again", async () => {
  const { backend, app } = driver();
  await app.open(ChangePositionDialog);
  await app.run(openPopover({ popover: startBreakPopover }));
  await app.choose("selectbreakreason", "Coffee");
  // Holds for the next call alone: "denied" matches neither "now" nor "later" and ends in the
  // warning toast. The second tap below gets the backend's ordinary answer.
  backend.next(ResourceApi.startBreak).answers({ startBreakResult: "denied" });
  await app.tap("start-break-button");
  expect([app.popover, app.toasts]).toEqual(["start-break-dialog", ["zib.breakNotAllowed"]]);

  await app.tap("start-break-button");
  expect([app.popover, app.dialogs]).toEqual([undefined, ["end-break-dialog"]]);
  expect(localStorageValue("ispaused").value).toBe(true);

  await app.tap("end-break-button");
  expect(backend.status()).toBe("FREE");
  expect(localStorageValue("ispaused").value).toBe(false);
  expect(app.front).toBe("start-dialog");
});

test("the remark is changed in a popover; dismissed, nothing is sent", async () => {
  const { backend, app } = driver(["ZIB.BREAK.SHOW_REMARK"]);
  await app.open(ChangePositionDialog);
  await app.run(openPopover({ popover: startBreakPopover }));
  await app.choose("selectbreakreason", "Coffee");
  await app.type("startbreak-remark", "Gate 4");
  await app.tap("start-break-button");
  expect(app.show("endbreak-remark")).toBe("Gate 4");

  // Going back closes the popover without its confirm button, so the typed "Gate 5" never reaches
  // the backend.
  await app.tap("update-remark-button");
  await app.type("update-remark-popover-remark", "Gate 5");
  await app.goBack();
  expect(backend.resource?.break?.remark).toBe("Gate 4");

  // Nothing is typed this time. The popover edits the dialog's own remark model, which still holds
  // "Gate 5" from the dismissed attempt, and confirming now saves it.
  await app.tap("update-remark-button");
  await app.tap("update-remark-popover-confirm");
  expect(app.show("endbreak-remark")).toBe("Gate 5");
});

test("a wait that ends leads to what the resource does then", async () => {
  const { backend, app } = driver();
  // Put straight into the backend's state, so the test starts in the middle of a wait without
  // having to begin one.
  backend.resource!.wait = { reason: "GATE", position: "B1", remark: "", started: "" };
  await app.open(EndWaitDialog);
  await app.tap("end-wait-button");
  expect(app.front).toBe("start-dialog");
});
