import { describe, expect, test } from "vitest";
import { breakRibbonKey } from "#library/session/breaks.ts";
import { openDialog, openPopover } from "#platform";
import { type DriveOptions, drive } from "#platform/testing/drive.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { BreakReason } from "#services/resources/resources.ts";
import { type ScenarioOptions, yard } from "#yard";
import * as tablet from "../../tablet/openers.ts";
import { appMenu } from "../app-menu.ts";
import {
  ChangePositionDialog,
  EndBreakDialog,
  EndWaitDialog,
  StartBreakDialog,
  StartWaitingDialog,
} from "../openers.ts";

/** A driver without orders, in a yard where breaks have a length. */
function driver(options: Partial<DriveOptions> = {}, scenario: ScenarioOptions = {}) {
  const backend = yard({ resource: "TRK-2", ...scenario });
  const app = drive({
    send: backend.send,
    rights: ["ZIB.BREAK"],
    flags: ["USEDURATIONINBREAKUSECASE"],
    definition: { appMenu },
    ...options,
  });
  backend.onUpdate((entity, id) => void app.push(entity, id));
  return { backend, app };
}
const running = (reason: Partial<BreakReason>): BreakReason => ({
  code: "LUNCH",
  started: "2027-01-01T08:00:00Z",
  ...reason,
});

test.each([
  // the break, duration hidden, end of the key
  [null, false, ""],
  [{ code: "LUNCH" }, false, ""],
  [running({ duration: 15 }), false, "withDuration"],
  [running({ duration: 15 }), true, "noDuration"],
  [running({ duration: 0 }), false, "noDuration"],
  [running({}), false, "noDuration"],
])("ribbon of %j, duration hidden: %s", (reason, hidden, ending) => {
  expect(breakRibbonKey(reason, hidden).split(".").at(-1)).toBe(ending);
});

test("the office may put a break off or refuse it", async () => {
  const { backend, app } = driver();
  await app.open(StartBreakDialog);
  expect(app.control("start-break-button").isEnabled).toBe(false);

  await app.choose("selectbreakreason", "REFUEL"); // it has no name
  backend.next(ResourceApi.startBreak).answers({ startBreakResult: "denied" });
  await app.tap("start-break-button");
  expect(app.toasts).toEqual(["zib.breakNotAllowed"]);
  expect(app.front).toBe("start-break-dialog");

  backend.next(ResourceApi.startBreak).answers({ startBreakResult: "later" });
  await app.tap("start-break-button");
  expect(app.toasts).toEqual(["zib.breakLater"]);
  expect(app.front).toBe("start-dialog");
  // No length and no remark were entered, so none is sent.
  expect(backend.sent(ResourceApi.startBreak)[1]).toEqual({
    startBreakRequest: { breakReason: "REFUEL" },
  });
});

test("without reasons no break can begin, and the button says why", async () => {
  const { backend, app } = driver();
  const answer = backend.next(ResourceApi.getBreakReasons).answers([]).holds();
  await app.open(StartBreakDialog);
  expect(app.controls("missing-reasons-empty-state")).toEqual([]); // nobody knows yet
  answer();
  await app.settle();
  expect(app.control("missing-reasons-empty-state").isHidden).toBe(false);
  expect(app.control("start-break-button").text("disabledDescription")).toBe(
    "zib.startbreak.button.disabled.noreasons.description",
  );
});

test.each([
  // rights, length in use, what the dialog asks for, what a reason says of its length
  [[], true, ["duration"], "30 Min."],
  [[], false, [], "30 Min."],
  [["ZIB.BREAK.SHOW_REMARK"], false, ["remark"], "30 Min."],
  [["ZIB.BREAK.SHOW_REMARK", "ZIB.START-BREAK.SHOW_NO_DURATION"], true, ["remark"], ""],
])("with %j, lengths in use: %s, a break asks for %j", async (rights, inUse, asked, length) => {
  const { app } = driver({ rights, flags: inUse ? ["USEDURATIONINBREAKUSECASE"] : [] });
  await app.open(StartBreakDialog);
  const shown = ["remark", "duration"].filter((name) => app.controls(`startbreak-${name}`).length);
  expect(shown).toEqual(asked);
  expect(app.controls("startbreak-additional-information-header").length).toBe(
    inUse && asked.length ? 1 : 0,
  );
  const reasons = app.control("selectbreakreason");
  expect(reasons.kind.choices!(reasons)[0]?.description).toBe(length);
});

test("the remark of a running break is changed, never lost", async () => {
  const { backend, app } = driver({ rights: ["ZIB.BREAK.SHOW_REMARK"] });
  backend.change(() => {
    backend.resource!.break = {
      reason: "LUNCH",
      remark: "Gate 4",
      started: "2027-01-01T07:58:00Z",
    };
  });
  const answer = backend.next(ResourceApi.getCurrentBreakReason).holds();
  await app.open(EndBreakDialog, { resourceInformation: { resourceStatus: "PAUSED" } });
  expect(app.control("update-remark-button").isEnabled).toBe(false);
  expect(app.control("end-break-button").isEnabled).toBe(false); // nobody knows where the driver is
  expect(app.controls("send-message")).toEqual([]); // he has no right to write

  answer();
  await app.settle();
  expect(app.control("endbreak-remark").shownText).toBe("Gate 4");
  expect(app.control("update-remark-button").isEnabled).toBe(false);
  await app.type("endbreak-remark", "Gate 5");
  await app.tap("update-remark-button");
  expect(backend.resource!.break).toMatchObject({ reason: "LUNCH", remark: "Gate 5" });
  expect(app.control("update-remark-button").isEnabled).toBe(false);

  await app.type("endbreak-remark", "");
  await app.tap("update-remark-button");
  expect(backend.resource!.break!.remark).toBe("");
});

test("the minutes of a break go on", async () => {
  const { backend, app } = driver();
  backend.change(() => {
    backend.resource!.break = { reason: "LUNCH", started: "2027-01-01T07:58:00Z" };
  });
  await app.open(EndBreakDialog, {});
  expect(app.ribbon?.description).toBe("zib.endBreak.ribbon.description.withDuration|2|30");
  await app.pass(60);
  expect(app.ribbon?.description).toBe("zib.endBreak.ribbon.description.withDuration|3|30");
});

const started = "2027-01-01T07:58:00Z";
const onBreak = { break: { reason: "LUNCH", started } };
const inWait = { wait: { reason: "GATE", position: "B1", remark: "", started } };
const there = { resourceInformation: { lastPosition: { code: "A1" } } };

test.each([
  ["phone", EndBreakDialog],
  ["tablet", tablet.EndBreakDialog],
])(
  "%s: a break can be ended though its positions could not be read at first",
  async (_, dialog) => {
    const { backend, app } = driver();
    Object.assign(backend.resource!, onBreak);
    backend.next(MasterDataApi.getAllPositions).fails({ message: "Busy" });
    await app.open<object>(dialog);
    await app.push("RESOURCEINFORMATION");
    await app.choose("endbreak-position", "Lane A2");
    await app.tap("end-break-button");
    expect([backend.resource!.position, backend.status()]).toEqual(["A2", "FREE"]);
  },
);

test("a break has ended, but what comes next could not be read: the next try leads on", async () => {
  const { backend, app } = driver();
  Object.assign(backend.resource!, onBreak);
  await app.open(EndBreakDialog, there);
  backend.next(ResourceApi.getResourceInformation).fails({ message: "Busy" });
  await app.tap("end-break-button");
  expect([app.front, app.toasts]).toEqual(["end-break-dialog", ["Busy"]]);
  await app.tap("end-break-button");
  expect([app.front, app.toasts]).toEqual(["start-dialog", []]);
});

test("a break whose end was carried out is over, although its answer got lost", async () => {
  const { backend, app } = driver();
  Object.assign(backend.resource!, onBreak);
  await app.open(EndBreakDialog, there);
  backend.next(ResourceApi.endBreakAtPosition).losesAnswer();
  await app.tap("end-break-button");
  expect([app.front, app.toasts]).toEqual(["start-dialog", []]);
});

test.each([
  ["break on the phone", EndBreakDialog, "start-dialog"],
  ["wait on the phone", EndWaitDialog, "start-dialog"],
  ["break in the cab", tablet.EndBreakDialog, "assignedordersdialog"],
  ["wait in the cab", tablet.EndWaitDialog, "assignedordersdialog"],
])(
  "a %s that the office has ended without a word: the refusal leads on",
  async (what, dialog, work) => {
    const isBreak = what.startsWith("break");
    const button = isBreak ? "end-break-button" : "end-wait-button";
    const { backend, app } = driver();
    Object.assign(backend.resource!, isBreak ? onBreak : inWait);
    await app.open<object>(dialog, there);

    const next = isBreak
      ? backend.next(ResourceApi.endBreakAtPosition)
      : backend.next(ResourceApi.endWaiting);
    next.fails({ message: "Not from here" });
    await app.tap(button);
    expect([app.dialogs.length, app.toasts]).toEqual([1, ["Not from here"]]);

    Object.assign(backend.resource!, { break: undefined, wait: undefined });
    await app.tap(button);
    expect([app.front, app.toasts.length]).toEqual([work, 1]);
  },
);

test.each([
  ["phone", EndBreakDialog, onBreak],
  ["phone", EndWaitDialog, inWait],
  ["tablet", tablet.EndBreakDialog, onBreak],
  ["tablet", tablet.EndWaitDialog, inWait],
])("%s: who writes a message from there returns", async (_, dialog, rest) => {
  const { backend, app } = driver({ rights: ["ZIB.SEND_MESSAGE"] });
  Object.assign(backend.resource!, rest);
  await app.open<object>(dialog, there);
  const { front } = app;
  await app.tap("send-message");
  await app.choose("message-receiver", "Gate");
  await app.type("message", "Back at two");
  await app.tap("send-message-action");
  expect([app.dialogs, app.toasts]).toEqual([[front], ["zib.messageHasBeenSent"]]);
});

describe.each([
  ["phone", { breaks: openDialog({ dialog: StartBreakDialog }), StartWaitingDialog }],
  ["cab", { breaks: openPopover({ popover: tablet.startBreakPopover }), ...tablet }],
])("what has begun on the %s is reached, though the answer got lost", (_, build) => {
  const rights = ["ZIB.BREAK", "ZIB.START_WAITING"];
  async function begun(what: "break" | "wait") {
    const { backend, app } = driver({ rights });
    const open = what === "break" ? build.breaks : openDialog({ dialog: build.StartWaitingDialog });
    await app.open(ChangePositionDialog);
    await app.run(open);
    const press = async () => {
      if (what === "break") await app.choose("selectbreakreason", "Coffee");
      else {
        await app.choose("waiting-reason", "Gate is closed");
        await app.type("waiting-remark", "Barrier is stuck");
      }
      await app.tap(what === "break" ? "start-break-button" : "start-wait-action");
    };
    const request = what === "break" ? ResourceApi.startBreak : ResourceApi.startWaiting;
    backend.next(request as typeof ResourceApi.startBreak).losesAnswer();
    await press();
    expect(app.toasts.length).toBe(1);
    return { backend, app, open, press, request: request as typeof ResourceApi.startBreak };
  }

  test.each(["break", "wait"] as const)("a %s, by a look at the page", async (what) => {
    const { app } = await begun(what);
    if (app.popover) await app.goBack();
    await app.refresh();
    expect([app.dialogs, app.toasts]).toEqual([[`end-${what}-dialog`], []]);
  });

  test.each(["break", "wait"] as const)("a %s, by the next try hours later", async (what) => {
    const { backend, app, open, press, request } = await begun(what);
    await app.goBack();
    await app.pass(3600);
    await app.open(ChangePositionDialog);
    await app.run(open);
    if (app.front !== `end-${what}-dialog`) {
      if (what === "wait") backend.next(request).fails({ message: "You wait already" });
      await press();
    }
    expect([app.dialogs, app.toasts]).toEqual([[`end-${what}-dialog`], []]);
  });
});

test("a break that the office refuses tells why, also while nobody knows what the driver does", async () => {
  const { backend, app } = driver();
  await app.open(StartBreakDialog);
  await app.choose("selectbreakreason", "Coffee");
  backend.next(ResourceApi.startBreak).fails({ message: "Not now" });
  backend.next(ResourceApi.getResourceInformation).fails({ message: "Busy" });
  await app.tap("start-break-button");
  expect([app.front, app.toasts]).toEqual(["start-break-dialog", ["Not now"]]);
});
