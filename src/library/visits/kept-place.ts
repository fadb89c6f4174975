import { type DataModel, localStorageValue, observe, setDialogValue } from "#platform";
import type { AnyModel } from "#platform/models/model.ts";

interface KeptPlace {
  visit: string;
  values: Record<string, unknown>;
}

/**
 * Where this device has loaded last: whoever has to start the app anew, or has left the visit, goes on there. What it has sent
 * last the backend may not know yet.
 */
export function keepPlace(visit: string, models: Record<string, AnyModel>) {
  const kept = localStorageValue<KeptPlace>("loadingPlace");
  const entries = Object.entries(models as Record<string, DataModel<unknown>>);
  const before = kept.value?.visit === visit ? kept.value.values : undefined;
  if (before) for (const [name, model] of entries) model.value = before[name];
  const keep = () =>
    setDialogValue(kept, {
      visit,
      values: Object.fromEntries(entries.map(([name, { value }]) => [name, value])),
    });
  for (const [, model] of entries) observe([model], keep);
}
