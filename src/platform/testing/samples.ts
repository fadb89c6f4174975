// Small things that the layer's own tests are made of.

import { operation, service } from "../backend/request.ts";
import {
  type Action,
  button,
  type DialogView,
  dialogView,
  does,
  type Nothing,
  type Step,
} from "../index.ts";

export interface Thing {
  key: string;
  state?: string;
}
export const Api = service("Api", {
  get: operation<{ key?: string }, Thing[] | null>(),
  command: operation<{ n?: number | string }, { ok?: boolean }>(),
  second: operation<{ n?: number }, void>(),
});

declare module "../dialogs/global-values.ts" {
  interface GlobalValues {
    tick?: number;
    shared?: string;
  }
}

export const header = { title: "" };

/** A dialog with these buttons. */
export const page =
  (id: string, buttons: Record<string, Action | Nothing> = {}, more: Partial<DialogView> = {}) =>
  (): DialogView =>
    dialogView({
      id,
      header: { title: id },
      content: Object.entries(buttons).map(([name, action]) => button({ id: name, action })),
      ...more,
    });

/** Writes down that it has run. */
export const note = (log: unknown[], entry: unknown): Step =>
  does(() => {
    log.push(entry);
  });
