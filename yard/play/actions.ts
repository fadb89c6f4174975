import type { ActionGroupApi } from "#services/resources/action-group-api.ts";
import type { Handlers } from "../desk.ts";

/** Buttons that each terminal sets up for itself. */
const groups = [
  {
    name: "Gate",
    actions: [
      { key: "OPEN", label: "Open gate" },
      {
        key: "CALL",
        label: "Call a truck",
        inputs: [{ key: "plate", name: "Licence plate", type: "TEXT" as const, mandatory: true }],
      },
    ],
  },
];

export const actions = {
  ActionGroupApi: {
    getGroupedActions: () => groups,
    performAction({ key, request: { inputs } }) {
      const action = groups.flatMap((group) => group.actions).find((one) => one.key === key);
      if (!action) return { responsetype: "ERROR", message: `There is no action ${key}` };
      const missing = action.inputs?.find(
        (input) => !inputs.some((given) => given.key === input.key && given.value),
      );
      if (missing) return { responsetype: "ERROR", message: `${missing.name} is missing` };
      return { responsetype: "SUCCESS", message: `${action.label}: done` };
    },
  } satisfies Handlers<typeof ActionGroupApi>,
};
