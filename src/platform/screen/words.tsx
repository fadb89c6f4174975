import { type ComponentChildren, Fragment } from "preact";

// What names a thing is compared letter by letter: it reads left to right in every language and moves to the
// next line as a whole. The last six of a VIN are bold.

const vin = /^[A-HJ-NPR-Z0-9]{17}$/;
const part = "[A-Z0-9]+(?:[-/][A-Z0-9]+)*";
/** Capitals and digits, several in a row: "HB KN 4821", "4711-0832", "0817 4521". */
const codes = new RegExp(
  `(^|[^\\p{L}\\p{N}.,:_-])(${part}(?: ${part})*)(?![\\p{L}\\p{N}_-]|[.,:]\\p{N})`,
  "gu",
);
/** Most texts of a list are nothing but a code. */
const isWhole = new RegExp(`^${part}(?: ${part})*$`);
const isCode = (text: string) => /\d/.test(text) && /[A-Z]|\d[- ]\d/.test(text);

const draw = (code: string, key?: number) =>
  vin.test(code) ? (
    <code class="vin" dir="ltr" key={key}>
      {code.slice(0, 11)}
      <wbr />
      <b>{code.slice(11)}</b>
    </code>
  ) : (
    // With a direction of its own it does not decide on that of the text around it.
    <code dir="ltr" key={key}>
      {code}
    </code>
  );

/** What stands before, in and after each code: codes at the odd places. */
function split(text: string): string[] {
  if (isWhole.test(text)) return isCode(text) ? ["", text, ""] : [text];
  const parts: string[] = [];
  let end = 0;
  for (const { 1: before = "", 2: match = "", index } of text.matchAll(codes)) {
    if (!isCode(match)) continue;
    const start = index + before.length;
    parts.push(text.slice(end, start), match);
    end = start + match.length;
  }
  return [...parts, text.slice(end)];
}
/** Lists show the same texts again and again. */
const known = new Map<string, string[]>();
function partsOf(text: string) {
  const parts = known.get(text) ?? split(text);
  if (known.size > 5000) known.clear();
  known.set(text, parts);
  return parts;
}

const arrow = " → ";
/** A way begins where people begin to read: from right to left, its arrow turns round with it. */
const drawWay = (text: string) => (
  <span class="way">
    {text.split(arrow).map((place, index) => (
      <Fragment key={index}>
        {index > 0 && (
          <>
            {" "}
            <i class="turn">→</i>{" "}
          </>
        )}
        <bdi>{words(place)}</bdi>
      </Fragment>
    ))}
  </span>
);

/** Dialogs and the backend write "nothing" in several ways; users read one. */
export const plain = (text: string) => (text === "..." || text === "-" ? "–" : text);
/** A label without a value tells nothing, and pushes away what does. */
export const saysNothing = (text: string) => !text || plain(text) === "–";

/** The full stop of "Gate closed." would jump to its other end among Arabic. */
const leans = (text: string) =>
  /^[^\p{L}\s]|[^\p{L}\s]$/u.test(text) && /\p{Script=Latin}/u.test(text);

/** A text with its codes marked. Where people read from right to left, "20-Left door" keeps its order. */
export function words(text: string): ComponentChildren {
  if (text.includes(arrow)) return drawWay(text);
  if (!/\d/.test(text)) return leans(text) ? <bdi>{plain(text)}</bdi> : plain(text);
  const parts = partsOf(text);
  const [before, code, after] = parts;
  if (code && !before && !after && parts.length === 3) return draw(code);
  if (!/\p{L}/u.test(text)) return text;
  return <bdi>{parts.map((part, index) => (index % 2 ? draw(part, index) : part))}</bdi>;
}
