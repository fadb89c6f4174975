import type { ComponentChildren } from "preact";

// What names a thing is compared letter by letter: it reads left to right in every language and moves to the
// next line as a whole. The last six of a VIN are bold.

const vin = /^[A-HJ-NPR-Z0-9]{17}$/;
const part = "[A-Z0-9]+(?:[-/][A-Z0-9]+)*";
/** Capitals and digits, several in a row: "A12-7 → R03-2", "HB KN 4821", "4711-0832". */
const codes = new RegExp(
  `(?<![\\p{L}\\p{N}.,:_-])${part}(?:(?: → | )${part})*(?![\\p{L}\\p{N}_-]|[.,:]\\p{N})`,
  "gu",
);
const isCode = (text: string) => /\d/.test(text) && /[A-Z]|\d-\d/.test(text);

function Code({ text }: { text: string }) {
  // With a direction of its own it does not decide on that of the text around it.
  if (!vin.test(text)) return <code dir="ltr">{text}</code>;
  return (
    <code class="vin" dir="ltr">
      {text.slice(0, 11)}
      <wbr />
      <b>{text.slice(11)}</b>
    </code>
  );
}

/** A text with its codes marked. Where people read from right to left, "20-Left door" keeps its order. */
export function words(text: string): ComponentChildren {
  if (!/\d/.test(text)) return text;
  const found: ComponentChildren[] = [];
  let end = 0;
  for (const { 0: match, index } of text.matchAll(codes)) {
    if (!isCode(match)) continue;
    found.push(text.slice(end, index), <Code text={match} />);
    end = index + match.length;
  }
  return <bdi>{end ? [...found, text.slice(end)] : text}</bdi>;
}
