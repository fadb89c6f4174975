// A shift of loading on a line that comes and goes, with a restart in the middle. Afterwards the books tell the same as the
// loader has read, vehicle by vehicle. Larger ones, and other dice, find what table tests don't.
import { expect, test } from "vitest";
import type { BackendRequest } from "#platform";
import { type Driver, drive, newDevice } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import { yard } from "#yard";
import { boundFor, vehicle, vin } from "../../../yard/first/units.ts";
import type { Terminal, YardWagon } from "../../../yard/terminal.ts";
import { TallyConfigurationDialog } from "./tally-configuration-dialog.ts";

const rights: AccessRight[] = ["ZIB.YMT.TALLY"];

/** The same ones each time. */
function dice(state: number) {
  return () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };
}
/** Whoever reads that there was no connection pulls the page down, and tries again. */
async function insist(app: Driver, work: () => Promise<void>, tries = 20): Promise<void> {
  try {
    await work();
  } catch (error) {
    if (!tries) throw error;
    await app.pass(5);
    await app.refresh();
    await insist(app, work, tries - 1);
  }
}

interface Scene {
  means: "TRAIN" | "VESSEL";
  flags: FeatureFlag[];
  change: (terminal: Terminal) => void;
  setUp: (app: Driver) => Promise<void>;
  /** As far as this vehicle is shown as loaded. */
  isTold: (app: Driver, key: string) => boolean;
}
async function shift(random: () => number, { means, flags, change, setUp, isTold }: Scene) {
  const backend = yard({ rights, flags, change });
  const device = newDevice();
  const lost = { failure: { unreachable: true } };
  /** Of ten requests one never arrives, and one answer gets lost. */
  const send = async (request: BackendRequest<unknown>) => {
    const luck = random();
    if (luck < 0.1) return lost;
    const outcome = await backend.send(request);
    return luck < 0.2 ? lost : outcome;
  };
  const start = async () => {
    const app = drive({ send: send as never, rights, flags, device });
    await insist(app, async () => {
      await app.open(TallyConfigurationDialog, { isYzf: false });
      await app.choose("loading-direction", "zib.LOADING");
      await app.choose("transport-means", `zib.${means}`);
      await app.tap("confirm");
      await app.tap("visit");
    });
    await insist(app, () => setUp(app));
    return app;
  };
  const shift = {
    app: await start(),
    backend,
    device,
    async restart() {
      shift.app = await start();
    },
    async stepBack() {
      await shift.app.goBack();
      await insist(shift.app, () => setUp(shift.app));
    },
    /** Tells whether he has read that it is loaded. */
    async scan(key: string) {
      await shift.app.scan(key);
      await shift.app.pass(2);
      return isTold(shift.app, key);
    },
    /** Where each vehicle was booked. */
    books: () =>
      new Map(
        backend
          .sent(VisitApi.handleOutgoingTallyScan)
          .map(({ tallyScanRequest: { handlingunit, restrictions = {} } }) => {
            const { waggon, level, deck, section, slot } = restrictions;
            return [handlingunit, [waggon || deck, level || section, slot].join("/")];
          }),
      ),
    loaded: () =>
      backend.terminal.units
        .filter(({ handlingUnitStatus }) => handlingUnitStatus === "LOADED")
        .map(({ key }) => key)
        .sort(),
  };
  return shift;
}
const fleet = (size: number) => Array.from({ length: size }, (_, index) => 1001 + index);
const park = (terminal: Terminal, numbers: number[]) =>
  terminal.units.push(
    ...numbers.map((number) => vehicle(number, { position: "B1" }, boundFor("BRV"))),
  );

test("a train is loaded, though the loader misses some errors, and the office shunts railcars away and adds others", async () => {
  const random = dice(2);
  const room = 3;
  const railcar = (sequenceInTrain: number): YardWagon => ({
    key: `W${sequenceInTrain}`,
    position: "R1",
    destination: { code: "BRV", name: "Brevik" },
    wagonInformation: { wagonNo: `${sequenceInTrain}`, sequenceInTrain, numberOfLevels: 2 },
    room,
  });
  const railcars = 6;
  const numbers = fleet(railcars * room * 2);
  const work = await shift(random, {
    means: "TRAIN",
    flags: ["RAILLOADINGENABLESLOTRECORDING"],
    change(terminal) {
      park(terminal, numbers);
      Object.assign(terminal.visits[1]!, {
        loadingMode: "UP",
        wagons: fleet(railcars).map((number) => railcar(number - 1000)),
        loads: numbers.map(vin),
      });
    },
    async setUp(app) {
      if (!app.chosen("track").length) await app.choose("track", "Track 1");
      if (!app.chosen("wagon").length) await app.choose("wagon", "1");
      await app.tap("tally-restrictions-save");
    },
    isTold: (app, key) =>
      app.controls("scan-result-info-badge")[0]?.get("color" as never) === "success" &&
      app.show("last-scanned-vin").replaceAll(" ", "") === key,
  });
  const { units, visits } = work.backend.terminal;
  const wagons = visits[1]!.wagons!;
  let hasMissedOne = false;
  for (const [index, key] of numbers.map(vin).entries()) {
    const mayMissOne: boolean = !hasMissedOne && index < numbers.length - 1;
    hasMissedOne = false;
    while (!hasMissedOne && !(await work.scan(key))) hasMissedOne = mayMissOne && random() < 0.4;
    const luck = random();
    if (hasMissedOne) continue;
    if (index === numbers.length / 2) await work.restart();
    else if (luck < 0.1) await work.stepBack();
    else if (luck < 0.2) {
      const isOn = (wagon: YardWagon) =>
        units.some(({ place }) => place && "trip" in place && place.trip === wagon.key);
      const empty = wagons.findLast((wagon) => wagon.position === "R1" && !isOn(wagon));
      if (empty) empty.position = "R2";
      wagons.push(railcar(wagons.length + 1));
      await work.app.refresh();
    }
  }
  expect(work.loaded()).toEqual(numbers.map(vin));
  // Slot after slot, and no two vehicles in one.
  const slots = [...work.books().values()];
  const before = slots.map((where) => where.replace(/\d+$/, (slot) => `${Number(slot) - 1}`));
  expect(new Set(slots).size).toBe(numbers.length);
  expect(before.filter((where) => !where.endsWith("/0") && !slots.includes(where))).toEqual([]);
});

test("a vessel is loaded, for a while without any connection: each vehicle has the slot that was shown", async () => {
  const random = dice(5);
  const numbers = fleet(40);
  const work = await shift(random, {
    means: "VESSEL",
    flags: ["OFFLINETALLYOUTGOING", "FILLBARGEINFORMATION"],
    change(terminal) {
      park(terminal, numbers);
      terminal.visits[0]!.loads = numbers.map(vin);
    },
    async setUp(app) {
      if (!app.textIn("deck")) await app.type("deck", "1");
      if (!app.textIn("section")) await app.type("section", "B");
      await app.tap("tally-restrictions-save");
      expect(app.front).toBe("tally-scan-outgoing-dialog");
    },
    isTold: (app, key) =>
      app.controls("info-box").length > 0 &&
      app.show("info-box", "title") === "zib.vinLoaded" &&
      app.show("response-vin") === key,
  });
  const { backend, device } = work;
  const reach = async (isReachable: boolean) => {
    backend.isReachable = isReachable;
    await work.app.connect(isReachable);
  };
  const read = new Map<string, string>();
  for (const [index, key] of numbers.map(vin).entries()) {
    const slot = work.app.textIn("slot");
    expect(await work.scan(key)).toBe(true);
    read.set(key, `1/B/${slot}`);
    if (index === numbers.length / 2) {
      backend.isReachable = true;
      await work.restart();
    } else if (random() < 0.2) await reach(!backend.isReachable);
    else if (random() < 0.1) await work.stepBack();
  }
  await reach(true);
  while (device.kept.commands.size) await work.app.pass(60);
  expect([work.loaded(), work.app.toasts]).toEqual([numbers.map(vin), []]);
  expect(work.books()).toEqual(read);
  expect(new Set(read.values()).size).toBe(numbers.length);
});
