/** All of them: one that the style sheet does not know would take the others with it. */
export const signs = ["check", "search", "clear", "scan", "error", "refresh"];

/**
 * Signs of the style sheet, each to be used once while nothing else is to do: the browser takes as long for
 * the first use of one as for a whole dialog. They stay in use, or it forgets them.
 */
export function signUses(): (() => void)[] {
  const place = document.createElement("i");
  place.style.cssText = "position: fixed; visibility: hidden";
  document.body.append(place);
  const used: string[] = [];
  return signs.map((sign) => () => {
    used.push(`var(--sign-${sign})`);
    place.style.backgroundImage = used.join();
  });
}
