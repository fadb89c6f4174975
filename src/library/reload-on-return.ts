import { type Action, type DataModel, type Nothing, reloadDialogValue } from "#platform";

type OnShow = (isFirst: boolean, reloadHint?: string) => Action | Nothing;
type Models = readonly DataModel<never>[] | readonly DataModel<unknown>[];

const reload = (models: Models) =>
  (models as readonly DataModel<unknown>[]).map((model) => reloadDialogValue(model));

/** For `onShow`: the models have loaded by themselves the first time, and load again whenever the user comes back. */
export const reloadOnReturn =
  (...models: Models): OnShow =>
  (isFirst) =>
    !isFirst && reload(models);

/** Only when the dialog above says with this hint that something has changed. */
reloadOnReturn.withHint =
  (hint: string, ...models: Models): OnShow =>
  (_, reloadHint) =>
    reloadHint === hint && reload(models);
