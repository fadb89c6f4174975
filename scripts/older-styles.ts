import type { Plugin } from "vite";

// What web views of many years ago lack in styles, as far as the build that makes them smaller doesn't know it.

/** One value, with what stands in its brackets. */
const value = /(?:[^\s(]|\((?:[^()]|\([^()]*\))*\))+/g;

/** Until 87 there was no word for both ends of a line. The build writes them out itself where no names stand in them. */
const bothEnds = (css: string) =>
  css.replace(
    /(?<![\w-])(padding-|margin-|inset-)(block|inline):([^;}]+)/g,
    (_, what, axis, values: string) => {
      const [start, end = start] = values.match(value)!;
      const [first, last] = axis === "block" ? ["top", "bottom"] : ["inline-start", "inline-end"];
      const side = what === "inset-" && axis === "block" ? "" : what;
      return `${side}${first}:${start};${side}${last}:${end}`;
    },
  );

/** Nor one for all four. */
const allSides = (css: string) =>
  css.replace(/(?<![\w-])inset:([^;}]+)/g, (_, values: string) => {
    const [top, right = top, bottom = top, left = right] = values.match(value)!;
    return `top:${top};right:${right};bottom:${bottom};left:${left}`;
  });

/**
 * Nor for the side where a line begins. The build tells it by a list of languages, in words of which old web views
 * know only some; the page itself says which way it runs.
 */
const wayOfReading = (css: string) => {
  const languages = String.raw`\((?::lang\(\w+\),?)+\)`;
  const selector = (words: string) => new RegExp(`([^{},]+)${words}([^{},]*)`, "g");
  return css
    .replace(new RegExp(`[^{}]+:is${languages}[^{}]*{[^}]*}`, "g"), "") // the same again
    .replace(selector(String.raw`:not\(:-webkit-any${languages}\)`), ":not([dir=rtl])>body $1$2")
    .replace(selector(`:-webkit-any${languages}`), "[dir=rtl] $1$2");
};

/** Until 79 no value was the smaller or larger of two. Most are a usual size, and a limit for very narrow screens. */
const oneOfTwo = (css: string) =>
  css.replace(/([^{}]+)\{([^{}]*)\}/g, (rule, selector: string, declarations: string) => {
    const unknown = declarations.split(";").filter((one) => ofTwo.test(one));
    if (!unknown.length) return rule;
    return `${rule}@supports not (width:min(1px,1px)){${selector}{${unknown.map(usual).join(";")}}}`;
  });
const ofTwo =
  /(?<![\w-])(?:min|max|clamp)\((?:100%, ?)?((?:[^(),]|\([^()]*\))+)(?:,(?:[^()]|\([^()]*\))*)?\)/;
const usual = (declaration: string): string =>
  ofTwo.test(declaration) ? usual(declaration.replace(ofTwo, "$1")) : declaration;

export const olderStyles: Plugin = {
  name: "older-styles",
  enforce: "post",
  generateBundle(_, bundle) {
    for (const file of Object.values(bundle))
      if (file.type === "asset" && file.fileName.endsWith(".css"))
        file.source = [wayOfReading, bothEnds, allSides, oneOfTwo].reduce(
          (css, translate) => translate(css),
          String(file.source),
        );
  },
};
