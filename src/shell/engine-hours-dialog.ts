import {
  type Action,
  actionBar,
  bound,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  numberInput,
  outputField,
} from "#platform";
import { loginResource, type ResourceLogin } from "../library/session/workplace.ts";

/** Logs the resource in with what its hour meter shows. For both builds: `onSuccess` leads to the work. */
export const engineHoursDialog = (onSuccess: (login: ResourceLogin) => Action) =>
  function EngineHoursDialog(
    { newEngineHours }: DialogValues<{ newEngineHours?: number | null }>,
    login: ResourceLogin,
  ): DialogView {
    const current = login.resource.currentEngineHours ?? 0;
    const most = login.resource.deviationEngineHours;
    return dialogView({
      id: "engine-hours-dialog",
      header: { title: "zib.login.yourWorkingEnvironment" },
      content: [
        outputField({
          id: "current-engine-hours",
          label: "zib.current-engine-hours",
          value: current,
        }),
        numberInput({
          id: "engine-hours",
          label: "zib.new-engine-hours",
          data: newEngineHours,
          required: true,
          min: current,
          max: typeof most === "number" ? current + most : undefined,
        }),
      ],
      footer: actionBar({
        id: "save-engine-hours",
        actions: [
          {
            id: "zib.save-engine-hours",
            label: "zib.login2",
            primary: true,
            isEnabled: bound(
              [newEngineHours],
              (hours) => typeof hours === "number" && hours >= current,
            ),
            action: conditionalAction([newEngineHours], (hours) =>
              loginResource({ ...login, engineHours: hours ?? undefined }, onSuccess(login)),
            ),
          },
        ],
      }),
    });
  };
