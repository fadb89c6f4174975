// A terminal at random, and drivers who work there without sense.

import { app as platform } from "#platform/app.ts";
import type { Driver } from "#platform/testing/drive.ts";
import {
  randomNumbers,
  type ShiftOptions,
  shortestOfEach,
  workAtRandom,
} from "#platform/testing/random-user.ts";
import type { Order } from "#services/orders/orders.ts";
import type { AccessRight } from "#services/session/session.ts";

// More shifts by hand: SHIFTS=5000, or one with its trace: SHIFT=17.
const shifts = Number(process.env["SHIFTS"] ?? 150);
/**
 * 0 stands for no single shift, so seeds have to start at 1.
 */
const only = Number(process.env["SHIFT"] ?? 0);

/** A small terminal that now and then refuses, asks, or sends the driver into a break. */
function terminal(seed: number) {
  // Offset from the seed that the shift itself gets, so that terminal and driver don't start from
  // the same number. All chance in the terminal comes from here, which lets a seed be repeated.
  const next = randomNumbers(seed + 1e6);
  // Spreads the features over the orders by their key, without chance. Key 5, for example, is an
  // UNLOAD order with a trailer (5 % 6 is 5), a target unit (5 % 4 is 1), the additional field (5
  // % 5 is 0) and the order data fields (5 % 8 is 5).
  const every = (key: number, rhythm: number, beat = 0) => key % rhythm === beat;
  // Reads isTour, which is declared further down, so no order may be made before that line has
  // run.
  const made = (key: number): Order => ({
    key: `${key}`,
    nr: `N${key}`,
    status: "assigned",
    subOrderType: every(key, 2) ? "LOAD" : "UNLOAD",
    quantity: key,
    collective: every(key, 11),
    startPosition: { code: "P" },
    endPosition: {
      code: "P",
      handlingUnit: every(key, 4, 1) ? "TRL" : undefined,
      virtual: every(key, 13, 3),
      slotRequired: every(key, 17, 1),
    },
    handlingUnit: { key: `U${key}`, type: every(key, 6, 5) ? "TRAILER" : "VEHICLE" },
    confirmationCodes: every(key, 3)
      ? {
          codes: [
            { code: "C", group: "MATERIAL" },
            { code: "P", group: "ENDPOSITION" },
          ],
        }
      : undefined,
    signatureFieldOption: every(key, 4, 2) ? "ENABLED" : undefined,
    additionalFields: every(key, 5) ? [{ code: "KM", label: "km", mandatory: false }] : undefined,
    orderDataFields: every(key, 8, 5)
      ? [
          { key: "D", label: "D", type: "TEXT", mandatory: true },
          { key: "E", label: "E", type: "TEXT", enterBeforeFinish: true },
        ]
      : undefined,
    orderRetourOption: every(key, 8, 7) ? "YES" : undefined,
    refuelingInstruction: every(key, 9, 8)
      ? { full: true, suggestedFuelType: { name: "F" }, allowedFuelTypes: [{ name: "F" }] }
      : undefined,
    vehicleSwapOrder: every(key, 10, 9) ? { scanValues: ["C"] } : undefined,
    checkLists: every(key, 7, 3)
      ? [{ nr: 1, code: "L", checkListState: "OPEN", checkListItems: [] }]
      : undefined,
    cancelReasons: every(key, 4, 3)
      ? [{ code: "R", displayText: "R", requiresRemark: false }]
      : undefined,
    possibleProblems: [{ code: "P" }],
    routeInformations: isTour ? { name: "T", currentStep: `${key}` } : undefined,
  });
  const isTour = next() < 0.1;
  // Starts between 0 and 19, so that different seeds meet different mixes of features. A start of
  // 7 gives the orders 7, 8, 9 and 10.
  const first = Math.floor(next() * 20);
  // The highest key given out so far. Called orders count on from it, so a key is never used again
  // within a terminal.
  let last = first + 3;
  const orders = [first, first + 1, first + 2, last].map(made);
  const finished: string[] = [];
  let isPaused = false;
  // Worked out anew for each answer. A break hides whether there is work, and the copied list
  // keeps an answer already given from changing when orders are removed later.
  const information = () => ({
    resourceStatus: isPaused ? "PAUSED" : orders.length ? "BUSY" : "FREE",
    assignedOrders: [...orders],
  });
  // Removes the order and tells whether it was there. Finishing and cancelling both go through it,
  // so an order can't be removed by both.
  const take = (key: string) => {
    const at = orders.findIndex((one) => one.key === key);
    if (at >= 0) orders.splice(at, 1);
    return at >= 0;
  };
  // The parameter type never lets handlers with different records share one table.
  const answers: Record<string, (record: never) => unknown> = {
    getResourceInformation: information,
    getAssignedOrders: () => orders.map((order) => ({ ...order })),
    getOrderCompleteButtonDelay: () => ({ duration: next() < 0.2 ? 5 : 0 }),
    getAssignedOrdersDialogConfig: () => ({}),
    getWaitingReasons: () => [{ code: "W", name: "W", allowEnding: true }],
    getCurrentBreakReason: () => null,
    getCurrentWaitingReason: () => null,
    getAllPositions: () => [{ code: "P" }, { code: "Q" }],
    getDamagesForHandlingUnit: () => [],
    getHoldsForHandlingUnit: () => ({ holds: [] }),
    // One call in five brings no order, though the answer looks the same. The key moves on only
    // when an order is really added.
    callOrder: () => {
      if (next() < 0.8) orders.push(made(++last));
      return { assignResult: "ASSIGNED", resourceInformation: information() };
    },
    finishOrder: ({
      finishOrderRequest,
    }: {
      finishOrderRequest: { key: string; confirmationKey?: string }[];
    }) => {
      // Asks back before anything is removed, so the order is still there when the request returns
      // with its confirmationKey. With a key it isn't asked again. At least one order must be in
      // the request, because the first is read unchecked.
      if (next() < 0.15 && !finishOrderRequest[0]!.confirmationKey)
        return { result: [{ code: 0, confirmation: { confirmationKey: "K", message: "Sure?" } }] };
      // Each order is judged by itself, so one request can have mixed results. A refusal by chance
      // leaves the order in place for another try; "Not yours" means that it is gone or never was
      // there.
      const result = finishOrderRequest.map(({ key }) => {
        if (next() < 0.15) return { code: 1, message: "No" };
        if (!take(key)) return { code: 1, message: "Not yours" };
        finished.push(key);
        return { code: 0 };
      });
      // Must come before the answer is built, so that the same answer already reports PAUSED. The
      // break lasts until endBreakAtPosition is called.
      if (next() < 0.1) isPaused = true;
      return { result, resourceInformation: information() };
    },
    cancelOrder: ({ key }: { key: string }) => {
      // Removed first, so that the information in the answer no longer lists the order.
      const isDone = take(key);
      return { result: [{ code: isDone ? 0 : 1 }], resourceInformation: information() };
    },
    endBreakAtPosition: () => {
      isPaused = false;
    },
    startWaiting: () => null,
    endWaiting: () => null,
    getOrder: ({ key }: { key: string }) => orders.filter((one) => one.key === key),
    getPositionChildren: () => ({ children: [] }),
    getAlternativeTrailer: () => ({ trailer: [{ key: "T1" }, { key: "T2" }] }),
    setAlternativeTrailer: () => ({ responsetype: next() < 0.5 ? "SUCCESS" : "ERROR" }),
    saveOrderDataFields: () => ({ responsetype: "SUCCESS" }),
    callAssistAtPosition: () => ({ responsetype: "SUCCESS" }),
    getOperations: () => ({ operations: [{ finishedOrdersCount: 1, openOrdersCount: 2 }] }),
    getAlternativeTarget: () => ({ positions: [{ code: "Q" }] }),
    collectiveOrderNext: () => ({ result: {} }),
    changeQuantity: () => null,
    setHandlingUnitFull: () => null,
    callAssist: () => ({ responsetype: "SUCCESS" }),
    createRetourOrder: () => ({}),
    reportProblem: () => ({ responsetype: "SUCCESS" }),
    logout: () => null,
  };
  // The arrays themselves, not copies: after the shift the caller sees in them what is left and
  // what was finished.
  return { answers, orders, finished };
}

/** Notes commands that name another order than the one that was on the screen when the user tapped. */
function watchOrders(answers: Record<string, (record: never) => unknown>) {
  // Handed out while still empty and filled as the wrapped handlers run, so it may be read only
  // after the shift. The handlers are replaced in the table itself, which has to happen before the
  // shift starts.
  const strayed: string[] = [];
  for (const operation of ["finishOrder", "cancelOrder", "changeQuantity", "startWaiting"]) {
    const answer = answers[operation]!;
    answers[operation] = (record: never) => {
      const sent = JSON.stringify(record);
      // The runs that are waiting for this very operation, with the order each was started on. A
      // run without a subject counts as an order without a number.
      const seen = [...platform.runs]
        .filter((run) => run.hasRequestOut && run.requested.has(operation))
        .map(({ subject }) => (subject?.record ?? {}) as Partial<Order>);
      // The quotes make it a comparison of whole values: key 7 is not found in a request for "17".
      // Without a number there is nothing to compare, so the command passes.
      const isMeant = ({ key, nr }: Partial<Order>) =>
        !nr || sent.includes(`"${key}"`) || sent.includes(`"${nr}"`);
      // If no run is waiting, there is no order to hold the command against, and nothing is noted.
      if (seen.length && !seen.some(isMeant))
        strayed.push(`${operation} ${sent} for ${seen.map(({ nr }) => nr)}`);
      // The real handler answers even after a stray command, so the shift goes on and can show
      // further faults.
      return answer(record);
    };
  }
  return strayed;
}

/** What went wrong in many short shifts; nothing, if all is well. */
export async function faultsOfShifts({
  rights,
  openings,
  waysToFinish,
  flags = [],
}: Pick<ShiftOptions, "openings"> & {
  rights: readonly AccessRight[];
  /** Controls of the order detail. */
  waysToFinish: readonly string[];
  /** Of the build alone, in every third shift. */
  flags?: readonly string[];
}) {
  const faults: string[] = [];
  // Without SHIFT the seeds run from 1 to the number of shifts; with SHIFT=17 both bounds are 17
  // and the loop runs once.
  for (let seed = only || 1; seed <= (only || shifts); seed++) {
    const { answers, orders, finished } = terminal(seed);
    const strayed = watchOrders(answers);
    // Rights and flags change with the seed, so their combinations come round too: seed 5 adds the
    // right, seed 3 the flags, and seed 15 both.
    const shift = await workAtRandom({
      seed,
      answers,
      rights: seed % 5 ? rights : [...rights, "ZIB.NO_AUTOMATIC_CALL"],
      flags: seed % 3 ? [] : [...flags, "FORCEPOSITIONSCANATCHANGEENDPOSITION"],
      codes: ["C", "P", "P.7", "nothing"],
      entities: ["RESOURCEINFORMATION", "CALLORDER", "NEWORDERSAVAILABLE"],
      openings,
    });
    const twice = finished.filter((key, index) => finished.indexOf(key) !== index);
    // The check for being stuck comes last and uses the driver and the orders as the shift left
    // them.
    const wrong = [
      ...shift.faults,
      ...strayed,
      ...(twice.length ? [`finished twice: ${twice}`] : []),
      ...(await stuck(shift.driver, orders, waysToFinish)),
    ];
    if (only) console.log(shift.trace.join("\n"));
    // The seed goes with each fault, so that this one shift can be run again with its trace. Long
    // texts are cut at 2000 characters.
    faults.push(...wrong.map((fault) => `${fault.slice(0, 2000)}\n    (SHIFT=${seed})`));
  }
  return shortestOfEach(faults);
}

/** The order on the screen is one that the driver has, and he can finish it. */
async function stuck(app: Driver, orders: Order[], waysToFinish: readonly string[]) {
  if (app.front !== "detailorderdialog") return [];
  // The screen may lag behind the terminal when the shift stops. Refreshing can also lead away
  // from the detail, hence the second look at the front dialog.
  await app.refresh();
  if ((app.front as string) !== "detailorderdialog") return [];
  // The title of the detail is the number of the order, so this finds the order on screen among
  // those still assigned.
  const shown = orders.find(({ nr }) => nr === app.title);
  if (!shown) return [`shows ${app.title} of ${orders.map(({ nr }) => nr)}`];
  // The terminal may answer a delay of 5 for the complete button, so time has to pass before a
  // disabled control counts as a fault.
  await app.pass(10);
  // One enabled control is enough; controls that aren't on the screen add nothing to the list.
  const ways = waysToFinish.flatMap((id) => app.controls(id));
  return ways.some(({ isEnabled }) => isEnabled) ? [] : [`${app.title} can't be finished`];
}
