import { app } from "../app.ts";
import { tell } from "../feedback.ts";
import { allHosts } from "../preferences/hosts.ts";
import type { KeptCommand, Owner } from "./command-store.ts";
import type { KeptCommands } from "./kept-commands.ts";
import { isSameBackend } from "./refusals.ts";

const about = "kept commands";
const second = 1000;

let waiting = 0;
let callOff = () => {};

/** Until the returned function is called. Who waits a moment only reads nothing. */
export function showWhatIsLeft({ left, unsent }: KeptCommands) {
  const show = () => {
    const count = left.peek() || unsent.peek();
    const message = app.around.texts.translate("bxl.keptCommandsLeft", count);
    tell({ message, type: "INFO", sticky: "everywhere", about });
    callOff = app.clock.after(second, show);
  };
  if (!waiting++) callOff = app.clock.after(second, show);
  return () => {
    if (--waiting) return;
    callOff();
    tell({ message: "", about });
  };
}

/** Of the others there is a number: what stands below must stay on the screen. */
export const mostLabels = 3;

/**
 * What can't go out by itself, and whose it is: else its user takes it for done, or does it again. It is told until it has
 * been tapped away, and anew to whoever signs in.
 */
export class WhatStays {
  #message = "";
  readonly #read = new Set<string>();

  tellAnew() {
    this.#message = "";
    this.#read.clear();
  }
  /** `here`: who is signed in, and where. */
  tell(commands: readonly KeptCommand[], here: Owner | undefined) {
    const names = new Set(commands.map(nameOf));
    const isRead = [...names].every((name) => this.#read.has(name));
    const message = isRead ? "" : textOf(commands, here);
    if (message === this.#message) return;
    this.#message = message;
    const onDismiss = () => {
      for (const name of names) this.#read.add(name);
      this.#message = "";
    };
    tell({
      message,
      type: "WARNING",
      sticky: "everywhere",
      about: "what stays on the device",
      onDismiss,
    });
  }
}
const nameOf = ({ unit, request }: KeptCommand) => unit || request.commandId;

/** A line for each: "V1", "V2 (checker)", "+4". */
function textOf(commands: readonly KeptCommand[], here: Owner | undefined) {
  const labelOf = ({ unit = "", owner }: KeptCommand) => {
    const whose = whoseOf(owner, here);
    return whose ? `${unit} (${whose})`.trim() : unit;
  };
  const labels = [...new Set(commands.map(labelOf))].filter(Boolean).slice(0, mostLabels);
  const others = commands.filter((command) => !labels.includes(labelOf(command))).map(nameOf);
  const rest = new Set(others).size;
  const lines = rest ? [...labels, labels.length ? `+${rest}` : rest] : labels;
  return app.around.texts.translate("bxl.keptCommandsLeft", lines.join("\n"));
}
/** Nothing of the user himself, on the backend where he is. */
function whoseOf(owner: Owner | undefined, here: Owner | undefined) {
  if (!owner) return "";
  const isHere = !here || isSameBackend(owner, here);
  const host = allHosts().find(({ address, tenant }) =>
    isSameBackend(owner, { host: address, tenant }),
  );
  const parts = [
    (owner.user !== here?.user || !isHere) && owner.user,
    !isHere && (host?.name || owner.host),
  ];
  return parts.filter(Boolean).join(", ");
}
