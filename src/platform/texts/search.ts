/** Whether one of the texts contains what the user has typed, in capitals or not. An empty search finds all. */
export function matchesSearch(
  search: string | null | undefined,
  ...texts: readonly (string | number | null | undefined)[]
) {
  const wanted = (search ?? "").toLowerCase();
  return !wanted || texts.some((text) => `${text ?? ""}`.toLowerCase().includes(wanted));
}
