import { effect } from "@preact/signals-core";
import { expect, test } from "vitest";
import { app } from "../app.ts";
import { drive } from "../testing/drive.ts";
import { formatDateTime, formatTime } from "../texts/locale.ts";
import { momentText, withMinutesOf } from "./minutes.ts";

test("what counts minutes changes on the screen with each of them, and rests when nobody looks", async () => {
  const user = drive({ send: async () => ({ answer: null }) });
  const time = app.clock.now() + 5 * 60_000 + 20_000;
  const seen: number[] = [];
  let reads = 0;
  const minutes = withMinutesOf(time, (left) => {
    reads++;
    return left;
  });
  const lookAway = effect(() => {
    seen.push(minutes.value);
  });
  await user.pass(19);
  expect(seen).toEqual([5]);
  await user.pass(2);
  expect(seen).toEqual([5, 4]);
  await user.pass(60);
  expect(seen).toEqual([5, 4, 3]);
  await user.sleep(600);
  expect(seen).toEqual([5, 4, 3, -6]);
  lookAway();
  await user.pass(600);
  expect(reads).toBe(4);
});

test("a moment has its date on every day but its own, also on a page that is left open over midnight", async () => {
  const user = drive({ send: async () => ({ answer: null }) });
  const moment = new Date(app.clock.now());
  moment.setHours(23, 50, 0, 0);
  const seen: string[] = [];
  effect(() => {
    seen.push(momentText(moment).value);
  });
  await user.sleep(24 * 60 * 60);
  expect(seen).toEqual([formatTime(moment), formatDateTime(moment)]);
  expect(momentText(undefined).value).toBe("");
});
