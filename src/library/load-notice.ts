import { bound, type Control, type DataModel, emptyState, jointLoad } from "#platform";

/** Stands on the page until there is something to show, so that nobody takes an empty one for the answer. */
export const loadNotice = (model: DataModel<unknown>): Control =>
  emptyState({
    id: "load-notice",
    hidden: model,
    title: bound([jointLoad(model)], (load) =>
      load === "failed" ? "bxl.notLoaded" : "bxl.loading",
    ),
  });
