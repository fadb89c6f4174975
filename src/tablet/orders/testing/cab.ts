import { drive } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import { order } from "../../../../yard/first/orders.ts";
import type { Terminal, YardOrder } from "../../../../yard/terminal.ts";
import { appMenu } from "../../app-menu.ts";

export interface CabOptions {
  rights?: AccessRight[];
  flags?: FeatureFlag[];
  change?: (terminal: Terminal) => void;
}
/** A driver in a forklift, with nothing but these orders in the yard: N1, N2, … to be unloaded at B1. */
export function cab(
  orders: Partial<YardOrder>[],
  { rights = [], flags = [], change }: CabOptions = {},
) {
  const backend = yard({
    rights,
    flags,
    change(terminal) {
      terminal.orders = orders.map((fields, index) =>
        order({
          key: `${index + 1}`,
          nr: `N${index + 1}`,
          resource: "TRK-1",
          subOrderType: "UNLOAD",
          start: "A1",
          end: "B1",
          ...fields,
        }),
      );
      change?.(terminal);
    },
  });
  const app = drive({ send: backend.send, rights, flags, definition: { appMenu } });
  backend.onUpdate((entity, id) => void app.push(entity, id));
  return { backend, app };
}
export const codes = (...groups: ("MATERIAL" | "ENDPOSITION" | "TRAILER")[]) => ({
  confirmationCodes: { codes: groups.map((group) => ({ code: group, group })) },
});
