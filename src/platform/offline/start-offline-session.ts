import { wait } from "../actions/runs.ts";
import { type Action, type Nothing, perform, type Step, step } from "../actions/step.ts";
import { Declaration, type OfflineAction, type Source } from "./declaration.ts";
import { DeclaredWork } from "./declared-work.ts";
import { declare } from "./offline-session.ts";

export interface OfflineSessionOptions {
  /** `onSuccess` follows only when every source has been read. */
  waitForInitialSetup?: boolean;
  datasources: readonly Source[];
  actions: readonly OfflineAction[];
  onSuccess?: Action | Nothing;
}
/** Reads what the work needs, so that it can go on without a connection. It holds until the next one, or the logout. */
export const startOfflineSession = ({
  waitForInitialSetup = true,
  datasources,
  actions,
  onSuccess,
}: OfflineSessionOptions): Step =>
  step(function* () {
    const work = new DeclaredWork(new Declaration(datasources, actions));
    const reading = work.setUp();
    // Half a set-up would simulate on missing data.
    if (waitForInitialSetup && !(yield* wait(reading))) return true;
    declare(work);
    return yield* perform(onSuccess);
  });
