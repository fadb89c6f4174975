import { untracked } from "@preact/signals-core";
import type { Surface } from "../dialogs/surface.ts";
import { bound } from "../models/bound.ts";
import type { AnyModel, DataModel, Model } from "../models/model.ts";
import { type LoadState, read } from "../models/readable.ts";
import { isNamed } from "./matching.ts";
import type { Subject } from "./subject.ts";
import type { DialogView } from "./view.ts";

/** Of what has only filled a form: once it is there, the user's own entries count. */
export class WhileMissing {
  constructor(readonly model: Model<unknown>) {}
  get isMissing() {
    return this.model.peek() == null || untracked(() => this.model.load) === "failed";
  }
}
/** In `reads`, for what only fills a form: it is read again as long as there is nothing to fill it with. */
export const whileMissing = (model: AnyModel) => new WhileMissing(model as Model<unknown>);

/** What a page shows of the backend. */
export type Reads = readonly (AnyModel | WhileMissing)[];

/** What stands in the place of an answer. */
export const loadTexts = { loading: "bxl.loading", failed: "bxl.notLoaded" } as const;

/**
 * Why there is nothing: an empty value is an answer only when its request has had one. It stays one while it is read
 * again.
 */
export function loadOfEmpty(value: unknown, load: LoadState): LoadState {
  const isEmpty = value == null || (Array.isArray(value) && !value.length);
  return isEmpty && (value == null || load === "failed") ? load : undefined;
}
/** The same for what a page shows. */
export function missingRead(reads: Reads = []): LoadState {
  const loads = reads.map((shown) => {
    const { value, load } = shown instanceof WhileMissing ? shown.model : (shown as AnyModel);
    return loadOfEmpty(value, load);
  });
  return loads.find((load) => load === "failed") ?? loads.find(Boolean);
}

/** The requests behind them. */
export const shownModels = (reads: Reads = []) =>
  reads.map(
    (shown) => (shown instanceof WhileMissing ? shown.model : (shown as Model<unknown>)).origin,
  );

/** Whether it is read again whenever the page is, and not only while it is missing. */
export const shows = (reads: Reads = [], request: unknown) =>
  reads.some((one) => !(one instanceof WhileMissing) && (one as Model<unknown>).origin === request);
/** What only fills a form tells nothing of what the user has done. */
export const showsState = (reads: Reads = []) =>
  reads.some((one) => !(one instanceof WhileMissing));

/** The record that a page is about: the first single one that it shows. */
export function recordAmong(reads: Reads = []): Subject | undefined {
  for (const shown of reads) {
    const model = (shown instanceof WhileMissing ? shown.model : shown) as DataModel<unknown>;
    const record = model.value;
    if (isNamed(record))
      return { record, list: bound([model], (now) => (now ? [now] : undefined)) };
  }
}

/** The record that a dialog shows now, or that a popover was opened for. */
export function subjectOf({ view, subject }: Surface): Subject | undefined {
  const record = read(view.about?.record);
  if (isNamed(record)) return { record, list: view.about!.list };
  return subject ?? recordAmong((view as DialogView).reads);
}
