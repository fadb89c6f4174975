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
import { loginResource, type ResourceLogin } from "./workplace.ts";

interface EngineHoursValues {
  newEngineHours?: number | null;
}
interface EngineHoursOptions {
  bar: { id: string };
  /** Leads to the work. */
  onSuccess: (login: ResourceLogin) => Action;
}

/** Logs the resource in with what its hour meter shows. For both builds. */
export const engineHoursDialog = ({ bar, onSuccess }: EngineHoursOptions) =>
  function EngineHoursDialog(
    { newEngineHours }: DialogValues<EngineHoursValues>,
    login: ResourceLogin,
  ): DialogView {
    const loginResourceWithEngineHours = conditionalAction([newEngineHours], (hours) => {
      const withHours = { ...login, engineHours: hours ?? undefined };
      return loginResource(withHours, onSuccess(withHours));
    });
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
        ...bar,
        actions: [
          {
            id: "zib.save-engine-hours",
            label: "zib.login2",
            primary: true,
            isEnabled: bound(
              [newEngineHours],
              (hours) => typeof hours === "number" && hours >= current,
            ),
            action: loginResourceWithEngineHours,
          },
        ],
      }),
    });
  };
