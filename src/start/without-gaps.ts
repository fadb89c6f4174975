// Older web views leave room between the parts of a grid, but not between those of a flexible box. There each part leaves
// it behind itself, so that one with a margin of its own still draws nearer to the part before it.

function leaveRoom(sheet: CSSStyleSheet | CSSGroupingRule) {
  for (let index = sheet.cssRules.length - 1; index >= 0; index--) {
    const rule = sheet.cssRules[index];
    if (rule instanceof CSSGroupingRule) leaveRoom(rule);
    if (!(rule instanceof CSSStyleRule)) continue;
    const { display, flexDirection, flexWrap, gap } = rule.style;
    if (!gap || !display.endsWith("flex")) continue;
    const [below, beside = below] = gap.split(" ");
    const add = (parts: string, room: string) => {
      const all = rule.selectorText.split(",").map((box) => `${box} > ${parts}`);
      sheet.insertRule(`${all} { ${room} }`, index + 1);
    };
    if (flexDirection === "column") add(":not(:last-child)", `margin-block-end: ${below}`);
    else {
      add(":not(:last-child)", `margin-inline-end: ${beside}`);
      add("svg:only-child", `margin-inline-end: ${beside}`); // before a bare text
    }
    if (flexWrap === "wrap") add("*", `margin-block-end: ${below}`);
  }
}

export function leaveRoomInBoxes() {
  for (const sheet of document.styleSheets) leaveRoom(sheet);
  const later = ({ target }: Event) => {
    if (target instanceof HTMLLinkElement && target.sheet) leaveRoom(target.sheet);
  };
  document.addEventListener("load", later, true);
}
