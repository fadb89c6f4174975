// Patterns come from the office, and nobody tries them on a handheld there. Browsers follow one way to read a text
// after the other, and `^(\w+[- ]?)+$` has so many that a code of 36 characters keeps them busy for minutes. Here all
// ways are followed at once, letter by letter: the time grows with the text, and with nothing else.

export interface Pattern {
  /** Whether it is found anywhere in the text. */
  test(text: string): boolean;
}

/** Where a reading of the text has got to. */
interface Step {
  /** Takes one letter to go on. */
  takes?(letter: string): boolean;
  /** Goes on only at such places. */
  holds?(text: string, place: number): boolean;
  /** None after the last step. */
  next: number[];
}
/** Builds its steps before those that it leads to, and gives the first. */
type Part = (way: Way, next: number) => number;

const mostSteps = 20_000;

class Way {
  readonly #steps: Step[] = [{ next: [] }];
  readonly #first: number;

  constructor(
    part: Part,
    /** From the end of the text to its beginning. */
    readonly isBackward = false,
  ) {
    this.#first = part(this, 0);
  }
  add(step: Step) {
    if (this.#steps.length > mostSteps) throw new Error("too many repetitions");
    return this.#steps.push(step) - 1;
  }
  lead(step: number, next: number[]) {
    this.#steps[step]!.next = next;
  }

  /** Every place where a reading ends, wherever it has begun. */
  endsIn(text: string): Set<number> {
    const ends = new Set<number>();
    const reached = new Int32Array(this.#steps.length).fill(-1);
    let open: number[] = [];
    for (let read = 0; read <= text.length; read++) {
      const place = this.isBackward ? text.length - read : read;
      const letter = text[this.isBackward ? place - 1 : place];
      const after: number[] = [];
      open.push(this.#first);
      for (let step = open.pop(); step !== undefined; step = open.pop()) {
        if (reached[step] === read) continue;
        reached[step] = read;
        const { takes, holds, next } = this.#steps[step]!;
        if (holds && !holds(text, place)) continue;
        if (!next.length) ends.add(place);
        if (!takes) open.push(...next);
        else if (letter !== undefined && takes(letter)) after.push(...next);
      }
      open = after;
    }
    return ends;
  }
}

// ---- What patterns are made of

const sequence =
  (parts: Part[]): Part =>
  (way, next) =>
    (way.isBackward ? parts : parts.toReversed()).reduce((then, part) => part(way, then), next);
const choice =
  (parts: Part[]): Part =>
  (way, next) =>
    way.add({ next: parts.map((part) => part(way, next)) });
const repeated =
  (part: Part, least: number, most: number): Part =>
  (way, next) => {
    let first = next;
    if (most === Number.POSITIVE_INFINITY) {
      first = way.add({ next: [] });
      way.lead(first, [part(way, first), next]);
    } else
      for (let time = least; time < most; time++)
        first = way.add({ next: [part(way, first), next] });
    for (let time = 0; time < least; time++) first = way.add({ next: [part(way, first)] });
    return first;
  };
const place =
  (holds: Step["holds"]): Part =>
  (way, next) =>
    way.add({ holds, next: [next] });

/** A single letter is nothing that a browser could lose itself in. */
function letter(token: string): Part {
  const any = new RegExp(`^${token}$`);
  const takes = /^[^.\\[]$/.test(token)
    ? (one: string) => one === token
    : (one: string) => any.test(one);
  return (way, next) => way.add({ takes, next: [next] });
}

/** What stands before or behind a place is looked for once in a text, at all of its places. */
function look(part: Part, isBehind: boolean, isWanted: boolean): Part {
  const way = new Way(part, !isBehind);
  let known: { text: string; ends: Set<number> } | undefined;
  return place((text, at) => {
    if (known?.text !== text) known = { text, ends: way.endsIn(text) };
    return known.ends.has(at) === isWanted;
  });
}

const isInWord = (text: string, at: number) => /\w/.test(text[at] ?? "");
const isEdge = (text: string, at: number) => isInWord(text, at - 1) !== isInWord(text, at);
const places: Record<string, Step["holds"]> = {
  "^": (_, at) => at === 0,
  $: (text, at) => at === text.length,
  "\\b": isEdge,
  "\\B": (text, at) => !isEdge(text, at),
};

// ---- Reading them

const tokens =
  /\\(?:x[\da-f]{2}|u[\da-f]{4}|c[a-z]|k<|\d+|.)|\[(?:\\.|[^\]\\])*\]|\(\?(?:<?[=!]|:|<[^>]*>)|\{\d+(?:,\d*)?\}\??|[*+?]\??|./gis;

/** Knows what browsers know, but for references to what an earlier part has found. */
function read(source: string): Part {
  const left = source.match(tokens)?.reverse() ?? [];
  const isNext = (...some: string[]) => some.includes(left.at(-1)!);

  function readChoice(): Part {
    const ways = [readSequence()];
    while (isNext("|")) {
      left.pop();
      ways.push(readSequence());
    }
    return ways.length > 1 ? choice(ways) : ways[0]!;
  }
  function readSequence(): Part {
    const parts: Part[] = [];
    while (left.length && !isNext("|", ")")) parts.push(readRepeated(readPart(left.pop()!)));
    return sequence(parts);
  }
  function readRepeated(part: Part): Part {
    const [, sign, least, isOpen, most] =
      /^(?:([*+?])|\{(\d+)(,?)(\d*)\})\??$/.exec(left.at(-1) ?? "") ?? [];
    if (!sign && !least) return part;
    left.pop();
    if (sign) return repeated(part, sign === "+" ? 1 : 0, sign === "?" ? 1 : Infinity);
    return repeated(part, Number(least), isOpen ? Number(most || Infinity) : Number(least));
  }
  function readPart(token: string): Part {
    if (token[0] === "(") {
      const inside = readChoice();
      left.pop();
      const [, isBehind, kind] = /^\(\?(<?)([=!])$/.exec(token) ?? [];
      return kind ? look(inside, !!isBehind, kind === "=") : inside;
    }
    if (Object.hasOwn(places, token)) return place(places[token]);
    if (/^\\(k<|[1-9])/.test(token)) throw new Error("it refers to what it has found");
    return letter(token);
  }
  return readChoice();
}

/** Throws for one that can't be read. */
export function compile(source: string): Pattern {
  new RegExp(source); // tells what is wrong, so that only valid ones are read here
  const way = new Way(read(source));
  return { test: (text) => way.endsIn(text).size > 0 };
}
