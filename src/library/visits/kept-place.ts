import { type DataModel, localStorageValue, observe, setDialogValue, userValue } from "#platform";
import type { AnyModel } from "#platform/models/model.ts";
import { currentBackend } from "#platform/preferences/hosts.ts";
import type { LoadingDirection } from "#services/visits/visits.ts";

type Work = LoadingDirection | "RECEIVING";
type Models = Record<string, AnyModel>;
/** By work and visit. The last one stands at the end. */
type Kept = Record<string, Record<string, unknown> | undefined>;
const nameOf = (work: Work, visit: string) => `${work} ${visit}`;

const keptPlaces = () => userValue<Kept>("loadingPlaces", {});
/** The device's: whoever takes over a railcar reports all that stands on it. */
const keptLoads = () => localStorageValue<Kept>(`loads ${currentBackend()}`, {});
const mostKept = 10;

/**
 * Where the user was at work on a visit: whoever has to start the app anew, or has left the visit, goes on there. `load` is what
 * was done on it, by whoever has worked here: the backend may not know that yet. Each direction has its own: what comes off is
 * not loaded.
 */
export function keepPlace(work: Work, visit: string, place: Models, load: Models = {}) {
  const name = nameOf(work, visit);
  const before = keptPlaces().value[name];
  // An older version has kept both as one.
  keep(keptLoads(), name, load, keptLoads().value[name] ?? before);
  keep(keptPlaces(), name, place, before);
}

function keep(kept: DataModel<Kept>, name: string, models: Models, before: Kept[string]) {
  const entries = Object.entries(models as Record<string, DataModel<unknown>>);
  const note = () => {
    const others = Object.entries(kept.value).filter(([one]) => one !== name);
    const now = Object.fromEntries(entries.map(([member, { value }]) => [member, value]));
    return setDialogValue(kept, Object.fromEntries([...others.slice(1 - mostKept), [name, now]]));
  };
  for (const [, model] of entries) observe([model], note);
  if (before) for (const [member, model] of entries) model.value = before[member];
}

/** A part of the load where nobody is at work now; empty without one. */
export const keptLoad = <Value>(work: Work, visit: string, member: string) =>
  keptLoads().member(nameOf(work, visit)).member(member) as DataModel<Value | undefined>;
