import { untracked } from "@preact/signals-core";
import { app } from "../app.ts";
import type { BackendRequest } from "../backend/request.ts";
import { guarded } from "../errors.ts";
import { isModel } from "./model.ts";
import { type LoadState, loadOf, Readable, read, type Source } from "./readable.ts";
import type { RequestModel } from "./request-model.ts";
import { BuilderScope, currentScope, within } from "./scope.ts";

/** What a function gets for one entry of its `dependsOn`. */
export type Current<Entry> =
  Entry extends Readable<infer Value>
    ? Value
    : Entry extends BackendRequest<infer Answer>
      ? Answer
      : Entry;
export type CurrentOf<Entries extends readonly unknown[]> = {
  -readonly [Index in keyof Entries]: Current<Entries[Index]>;
};
/** `format` may give another source. */
export type Shown<T> = T extends Readable<infer Value> ? Value : T;

/** Computed at every reading. */
export class Bound<T> extends Readable<T> {
  constructor(
    readonly compute: () => T,
    readonly sources: readonly unknown[] = [],
  ) {
    super();
  }
  get value() {
    return this.compute();
  }
  override get load() {
    const loads = this.sources.map(loadOf);
    return loads.find((load) => load === "loading") ?? loads.find(Boolean);
  }
}

/**
 * Computed again when one of its models changes, and for nothing else. Observers and requests that `format`
 * creates live until it runs again.
 */
export function bound<const Entries extends readonly unknown[] | [], T>(
  dependsOn: Entries,
  format: (...values: CurrentOf<Entries>) => T,
): Readable<Shown<T>> {
  const home = currentScope();
  let last: unknown[] | undefined;
  let writtenIn: string | undefined;
  let result: T;
  let scope: BuilderScope | undefined;

  const rebuild = (now: unknown[], changed: unknown[]) => {
    const before = scope;
    const isForOwnAnswer =
      !!before &&
      changed.every(
        (entry) =>
          isModel(entry) && before.requests.includes(entry.origin as RequestModel<unknown>),
      );
    scope = new BuilderScope(home, before, isForOwnAnswer);
    result = guarded(
      () => within(scope, () => format(...(now.map((value) => value ?? undefined) as never))),
      undefined as T,
    );
    before?.end();
    scope.before = undefined;
    if (!last) home?.own(() => scope?.end());
  };

  return new Bound<Shown<T>>(() => {
    const now = dependsOn.map((entry) => read(entry));
    const changed = dependsOn.filter((_, index) => !last || now[index] !== last[index]);
    const { language } = app.around.texts; // dates and numbers are written in it
    if (!last || changed.length || language !== writtenIn) {
      writtenIn = language;
      rebuild(now, changed);
      // Noted again: what the builder wrote itself must not set it off.
      last = untracked(() => dependsOn.map((entry) => read(entry)));
    }
    return read(result) as Shown<T>;
  }, dependsOn);
}

/** How several requests stand together, for a step that must not follow from one of them alone. Nothing once all have answered. */
export const jointLoad = (...models: Readable<unknown>[]): Readable<LoadState> =>
  new Bound(() => {
    const loads = models.map(({ load, value }) => load ?? (value === undefined && "loading"));
    return loads.find((load) => load === "loading") || loads.find((load) => !!load) || undefined;
  });

/** A number shows as it is, 0 too; nothing shows as an empty text. */
export type TextSource = Source<string | number | false | null | undefined>;

/**
 * A text key with its parameters "#0" to "#2". Every text option looks its text up by itself, so this is
 * needed for parameters only.
 */
export const text = (key: TextSource, ...parameters: TextSource[]): Readable<string> =>
  new Bound(() => app.around.texts.translate(read(key), ...parameters.map((one) => read(one))));

/** What a user reads of a text option. */
export const textOf = (source: TextSource): string => app.around.texts.translate(read(source));
