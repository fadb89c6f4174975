import { app } from "../app.ts";
import { tell } from "../feedback.ts";
import type { KeptCommands } from "./kept-commands.ts";

const about = "kept commands";
const second = 1000;

let waiting = 0;
let callOff = () => {};

/** Until the returned function is called. Who waits a moment only reads nothing. */
export function showWhatIsLeft({ left }: KeptCommands) {
  const show = () => {
    const message = app.around.texts.translate("bxl.keptCommandsLeft", left.peek());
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
