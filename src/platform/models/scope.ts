import { untracked } from "@preact/signals-core";
import type { Surface } from "../dialogs/surface.ts";
import type { RequestModel } from "./request-model.ts";

/** Gathers what is created while a dialog, popover or builder is set up, to end with it. */
export class Scope {
  #ends: (() => void)[] = [];
  hasEnded = false;
  constructor(readonly surface?: Surface) {}

  own(end: () => void) {
    if (this.hasEnded) end();
    else this.#ends.push(end);
  }
  end() {
    this.hasEnded = true;
    for (const end of this.#ends.splice(0)) end();
  }
}

/** The scope of a content builder. It knows the requests that the builder made the last time. */
export class BuilderScope extends Scope {
  readonly requests: RequestModel<unknown>[] = [];
  constructor(
    home: Scope | undefined,
    public before: BuilderScope | undefined,
    /** Rebuilt by nothing but the answers of its own requests, which are therefore not sent again. */
    readonly isForOwnAnswer: boolean,
  ) {
    super(home?.surface);
  }
}

let current: Scope | undefined;
/** The dialog, popover or builder that is being set up, or whose run is going on. */
export const currentScope = () => current;

/** What `work` reads does not set it off again. */
export function within<T>(scope: Scope | undefined, work: () => T): T {
  const outer = current;
  current = scope;
  try {
    return untracked(work);
  } finally {
    current = outer;
  }
}
