import { turn } from "../actions/runs.ts";
import { startOnDevice } from "../device/start.ts";
import { openDialog } from "../dialogs/navigation.ts";
import type { AppDefinition } from "../dialogs/start-up.ts";
import { begin } from "../dialogs/surface.ts";
import { mount } from "./mount.tsx";

/** Fills the page with a build. What goes wrong is told to the console alone: there is no screen yet. */
export async function startApp(definition: AppDefinition) {
  try {
    await startOnDevice(definition);
    const { loginDialog: dialog } = definition;
    turn(() => begin("view", {}, openDialog({ dialog, transition: "root" })));
    mount(document.querySelector("rv81-mobile-app")!);
  } catch (reason) {
    console.error(reason);
  }
}
