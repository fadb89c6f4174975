import type { DamageCatalogueEntry, DamageCodeMapping } from "#services/units/damages.ts";

type Mappings = readonly DamageCodeMapping[] | null | undefined;
type Catalogue = DamageCodeMapping["catalogue"];

export const damageCodeLength = (mappings: Mappings): number =>
  (mappings ?? []).reduce((sum, { length }) => sum + length, 0);

/** A typed code such as "02101", cut into area, type and severity. Parts that are not whole yet are missing. */
export function cutDamageCode(code: string, mappings: Mappings): { [Part in Catalogue]?: string } {
  const parts: { [Part in Catalogue]?: string } = {};
  let start = 0;
  for (const { catalogue, length } of mappings ?? []) {
    const part = code.slice(start, start + length);
    if (part.length === length) parts[catalogue] = part;
    start += length;
  }
  return parts;
}

/** The opposite. It ends before the first part that is missing. */
export function joinDamageCode(
  keyOf: (catalogue: Catalogue) => string | undefined,
  mappings: Mappings,
): string {
  const keys = (mappings ?? []).map(({ catalogue, length }) =>
    keyOf(catalogue)?.padStart(length, "0"),
  );
  const missing = keys.indexOf(undefined);
  return keys.slice(0, missing < 0 ? undefined : missing).join("");
}

/** Keys may be shorter than their part: "2" is typed "02". */
export const findByCode = (
  entries: readonly DamageCatalogueEntry[] | null | undefined,
  part: string | undefined,
): DamageCatalogueEntry | undefined =>
  part ? entries?.find(({ key }) => key.padStart(part.length, "0") === part) : undefined;
