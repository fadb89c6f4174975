// What the user has done and what does not go any more: he reads it until it has gone, or until he has tapped that away. By
// then he may be on another page.
import { tell } from "../feedback.ts";
import { text, textOf } from "../models/bound.ts";
import { resetAtLogout } from "./resets.ts";

const leftOut = new Set<string>();
resetAtLogout(() => leftOut.clear());

export function tellLeftOut(names: readonly string[]) {
  for (const name of names) leftOut.add(name);
  if (names.length) show();
}
export function noteGone(name: string) {
  if (leftOut.delete(name)) show();
}
function show() {
  const message = leftOut.size ? textOf(text("scan.leftOut", [...leftOut].join(", "))) : "";
  const onDismiss = () => leftOut.clear();
  tell({ message, type: "WARNING", sticky: "everywhere", about: "left out", onDismiss });
}
