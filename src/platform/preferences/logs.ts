import { ResourceApi } from "#services/resources/resource-api.ts";
import { callbackAction, runRequest } from "../actions/actions.ts";
import { showToast } from "../actions/feedback.ts";
import type { Step } from "../actions/step.ts";
import { app } from "../app.ts";

/** Sends what the device has noted. It holds no requests, passwords or PINs. */
export const sendClientLogAction = (): Step =>
  callbackAction(() =>
    runRequest({
      request: ResourceApi.sendClientLog({ log: app.logLines.join("\n") }),
      onSuccess: showToast({ message: "bxl.logs.sent" }),
    }),
  );
