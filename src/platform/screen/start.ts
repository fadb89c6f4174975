import { turn } from "../actions/runs.ts";
import { app } from "../app.ts";
import { startOnDevice } from "../device/start.ts";
import { releaseFile } from "../device/this-device.ts";
import { openDialog } from "../dialogs/navigation.ts";
import type { AppDefinition } from "../dialogs/start-up.ts";
import { begin } from "../dialogs/surface.ts";
import { log } from "../feedback.ts";
import { buttonDrawings } from "./buttons.tsx";
import { addDrawings, fetchDrawings } from "./draw.tsx";
import { fieldDrawings } from "./inputs/fields.tsx";
import { showDialogs } from "./page.tsx";

/** Fills the page with a build. What goes wrong is told to the console alone: there is no screen yet. */
export async function startApp(definition: AppDefinition) {
  try {
    await startOnDevice(definition);
    // The page on the server names the same file, as long as there is no newer release.
    log.info(`Started as ${releaseFile()}`);
    const { loginDialog: dialog } = definition;
    turn(() => begin("view", {}, openDialog({ dialog, transition: "root" })));
    addDrawings({ ...buttonDrawings, ...fieldDrawings });
    showDialogs(document.querySelector("rv81-mobile-app")!);
    // After the first picture. Without a connection they are fetched with the first control that needs them.
    app.around.afterPicture(() => fetchDrawings().catch(() => {}));
  } catch (reason) {
    console.error(reason);
  }
}
