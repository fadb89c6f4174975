import { expect, test } from "vitest";
import { compile } from "./patterns.ts";

test.each([
  ["^(\\w+[- ]?)+$", "A", "!"],
  ["(a*)*b", "a", ""],
  ["(?=(x+x+)+y)", "x", ""],
  ["(\\w{1,90}[- ]?){1,90}$", "A", "!"],
  ["(.*)(.*)(.*)(.*)(.*)[^A]$", "A", ""],
])("%s takes no longer for a clumsy pattern than for another one", (source, letter, end) => {
  expect(compile(source).test(letter.repeat(300) + end)).toBe(false);
});

test.each(["(", "a{2,1}", "(a)\\1", "(?<one>a)\\k<one>", "((a{99}){99}){99}", "(?:){999999999}"])(
  "%s can't be read",
  (source) => {
    expect(() => compile(source)).toThrow();
  },
);

/** The same numbers at each run. */
function dice(seed: number) {
  return (sides: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % sides;
  };
}
const roll = dice(7);
const oneOf = (words: string) => words.split(" ")[roll(words.split(" ").length)]!;
const several = (make: () => string) => Array.from({ length: roll(4) }, make).join("");

const letters = String.raw`a b - 1 \w \d \s [ab] [^a] [a-c-] [^] [] \b \B ^ $ . \- \x61 \u0062 [\]a] { ]`;
const signs = "* + ? *? +? ?? {2} {0,2} {1,} {2,3}? {0}";
function part(depth: number): string {
  const inside = depth && !roll(3) && oneOf("( (?: (?= (?! (?<= (?<!");
  const one = inside ? `${inside}${randomPattern(depth - 1)})` : oneOf(letters);
  return one + (roll(3) ? "" : oneOf(signs));
}
const randomPattern = (depth = 3): string =>
  Array.from({ length: roll(3) ? 1 : 2 }, () => several(() => part(depth))).join("|");

test("finds what browsers find", () => {
  for (let count = 0; count < 20_000; count++) {
    const source = randomPattern();
    let known: RegExp;
    try {
      known = new RegExp(source);
    } catch {
      continue; // a sign that repeats nothing
    }
    const text = several(() => several(() => oneOf("a b c - 1 { ] \n")));
    const found = compile(source).test(text);
    if (found !== known.test(text)) expect({ source, text, found }).toBe("otherwise");
  }
});
