/** Text key → text. "#0" to "#2" mark its parameters, "\n" breaks the line. */
export type Catalogue = Readonly<Record<string, string>>;

/** What may be shown: numbers as they are, 0 too; nothing as an empty text. */
export type Showable = string | number | false | null | undefined;

/**
 * The text of a key, from the first catalogue that holds it. What none holds is shown as it is:
 * messages of the backend, order numbers and names come the same way as keys.
 * "::" key "::" detail is a key with its parameter in one string.
 */
export function translate(
  text: Showable,
  catalogues: readonly Catalogue[],
  parameters: readonly Showable[] = [],
): string {
  const shown = written(text);
  if (!shown) return "";
  const [, key = shown, detail] = /^::(.+?)::(.*)$/s.exec(shown) ?? [];
  const found = find(key, catalogues);
  if (found === undefined) return shown;

  const given = detail === undefined ? parameters : [detail];
  // In one pass: a parameter may itself contain "#1". French has a blank before "?", which never begins a line.
  // What is inserted may bring its own full stop.
  return found.replace(/\\n|#([0-2])(\.?)| (?=[?!:;»])/g, (sign, place?: string, stop = "") => {
    if (place === undefined) return sign === " " ? "\u00a0" : "\n";
    const inserted = parameterText(given[Number(place)], catalogues);
    const end = /[.!?؟]$/.test(inserted) ? "" : stop;
    return (arabic.test(found) ? apart(inserted) : inserted) + end;
  });
}

const arabic = /\p{Script=Arabic}/u;
/** "2 North hall" keeps the order of its words among others that run the other way. */
const apart = (text: string) => text && `\u2068${text}\u2069`;

/** A parameter may be a key. Keys without a dot don't count, or the remark "cancel" would change. */
function parameterText(parameter: Showable, catalogues: readonly Catalogue[]): string {
  const shown = written(parameter);
  if (shown === "...") return "–"; // a name that is missing; the text would look cut
  return (shown.includes(".") ? find(shown, catalogues) : undefined) ?? shown;
}

function find(key: string, catalogues: readonly Catalogue[]): string | undefined {
  return catalogues.find((catalogue) => Object.hasOwn(catalogue, key))?.[key];
}

const written = (text: Showable) => (text || text === 0 ? String(text) : "");
