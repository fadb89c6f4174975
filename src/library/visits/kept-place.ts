import { type DataModel, localStorageValue, observe, setDialogValue } from "#platform";
import type { AnyModel } from "#platform/models/model.ts";
import type { LoadingDirection } from "#services/visits/visits.ts";

type Work = LoadingDirection | "RECEIVING";
type Place = Record<string, unknown>;
const nameOf = (work: Work, visit: string) => `${work} ${visit}`;

/** The last one stands at the end. They are the device's: whoever takes over a railcar reports all that stands on it. */
const keptPlaces = () => localStorageValue<Record<string, Place>>("loadingPlaces", {});
const mostKept = 10;

/**
 * Where the user was at work on a visit: whoever has to start the app anew, or has left the visit, goes on there. What he has
 * sent last the backend may not know yet. Each direction has its own: what comes off is not loaded.
 */
export function keepPlace(work: Work, visit: string, models: Record<string, AnyModel>) {
  const name = nameOf(work, visit);
  const kept = keptPlaces();
  const entries = Object.entries(models as Record<string, DataModel<unknown>>);
  const before = kept.value[name];
  if (before) for (const [member, model] of entries) model.value = before[member];
  const keep = () => {
    const others = Object.entries(kept.value).filter(([one]) => one !== name);
    const place = Object.fromEntries(entries.map(([member, { value }]) => [member, value]));
    return setDialogValue(kept, Object.fromEntries([...others.slice(1 - mostKept), [name, place]]));
  };
  for (const [, model] of entries) observe([model], keep);
}

/** A part of what is kept of a place where nobody is at work now; empty without one. */
export const keptOf = <Value>(work: Work, visit: string, member: string) =>
  keptPlaces().member(nameOf(work, visit)).member(member) as DataModel<Value | undefined>;
