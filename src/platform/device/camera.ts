import { signal } from "@preact/signals-core";
import { showToast } from "../actions/feedback.ts";
import { turn, wait } from "../actions/runs.ts";
import { type Action, type Nothing, perform, step } from "../actions/step.ts";
import { app } from "../app.ts";
import { cancelPopover, closePopover, shown } from "../dialogs/popovers.ts";
import { scanInto } from "../dialogs/queue.ts";
import { begin } from "../dialogs/surface.ts";
import { type DataModel, modelOf } from "../models/model.ts";
import { observe } from "../models/observers.ts";
import { actionBar } from "../views/buttons.ts";
import { control, type InputOptions } from "../views/control.ts";
import type { ResolvedControl } from "../views/resolve.ts";
import { popoverView } from "../views/view.ts";

/** What came of holding a code into the picture. */
export interface CameraReading {
  code?: string;
  hasFailed?: boolean;
}
/** Shows what the camera sees until it has read a code. */
export const cameraView = control<
  Required<Pick<InputOptions<CameraReading | undefined>, "data">> & { id: string }
>("cameraView");

const cameraPopover = (
  _values: object,
  { reading }: { reading: DataModel<CameraReading | undefined> },
) => {
  observe([reading], (found) => (found?.code ? closePopover() : cancelPopover()));
  return popoverView({
    id: "camera-scan",
    header: { title: "bxl.camera.title", description: "bxl.camera.hint" },
    content: cameraView({ id: "camera", data: reading }),
    footer: actionBar({
      id: "camera-actionbar",
      actions: [{ id: "camera-cancel", label: "bxl.cancel", action: cancelPopover() }],
    }),
  });
};

/** With the scanner that the device has built in, else with its camera. */
const readCode = (take: (code: string) => Action | Nothing) =>
  step(function* () {
    const engine = app.around.device.readCode().then(
      (code): CameraReading => ({ code }),
      () => undefined,
    );
    let found = yield* wait(engine, "user");
    if (!found) {
      const reading = modelOf<CameraReading | undefined>(undefined);
      yield* shown(cameraPopover, { reading });
      found = reading.value;
    }
    if (found?.code) return yield* perform(take(found.code));
    return yield* perform(
      found?.hasFailed
        ? showToast({ message: "bxl.camera.refused", type: "ERROR" })
        : showToast({ message: "scanning.canceled", type: "INFO" }),
    );
  });

/** The code arrives in this field as any other scan does. */
export function scanWithCamera(field: ResolvedControl) {
  if (app.locks.peek() > 0 || !field.isEnabled || field.isReadonly) return;
  const reading = readCode((code) => scanInto(field, code));
  turn(() => begin("user", field.surface.place(), reading));
}

/** Scan fields offer the camera only where there is one. */
export const hasCamera = signal(false);
export async function lookForCamera() {
  const devices = (await navigator.mediaDevices?.enumerateDevices()) ?? [];
  hasCamera.value = devices.some(({ kind }) => kind === "videoinput");
}
/** All that it takes to read a code, so that it can be read when the connection is gone. */
export async function fetchCamera() {
  await lookForCamera();
  if (!hasCamera.peek()) return;
  await import("./camera-view.tsx");
  await (await import("./code-reader.ts")).fetchReader();
}
