/*
 * Walks through the trailer menu with different rights against a simulated backend. One test shows
 * that receiving trailers alone opens no way to them; the other moves a trailer, including the
 * question about an occupied place.
 */
import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { appMenu } from "../app-menu.ts";
import { TrailerMenuDialog } from "../openers.ts";

/**
 * The rights go to both sides, so the backend and the app agree on what the user may do.
 */
const yardman = (...rights: AccessRight[]) => {
  const backend = yard({ rights });
  return { backend, app: drive({ send: backend.send, rights, definition: { appMenu } }) };
};

test("who can only receive trailers finds nothing to do with them on a tablet", async () => {
  const { app } = yardman("ZIB.RECEIVE.TRAILER");
  await app.open(TrailerMenuDialog);
  await app.tapMenu();
  expect(app.controls("trailer")).toEqual([]);
});

test("a trailer gets its new position in a popover above the list, which then shows it", async () => {
  const { app, backend } = yardman("ZIB.TRAILER");
  await app.open(TrailerMenuDialog);
  await app.tap("change-trailer-position");
  // Index 1 is the second trailer in the list, TRL-2, whose key the title then carries after the
  // bar.
  await app.tap("trailer", 1);
  expect(app.title).toBe("zib.select-new-trailer-position.popover.title|TRL-2");
  await app.choose("new-position", "Trailer place 2");
  // The first attempt fails as occupied, which makes the app ask. `answer(true)` agrees, and the
  // repeated call meets the backend's ordinary answer and succeeds.
  backend
    .next(HandlingUnitApi.handlingUnitPositionChange)
    .fails({ code: "CONFIRMOCCUPIED", message: "Occupied" });
  await app.tap("select-new-trailer-position-action-confirm");
  await app.answer(true);
  expect([app.popover, app.toasts]).toEqual([
    undefined,
    ["zib.select-new-trailer-position.popover.success"],
  ]);
  // Read from the list behind the closed popover: the row must show the new place without a new
  // search.
  const { text } = app.control("trailer", 1).get("subtitleLeft" as never) as { text: string };
  expect(text).toBe("Trailer place 2");
});
