// What can be done with trailers. The app menus ask it, too, so it knows no dialog.
import {
  type Action,
  bound,
  type Dialog,
  dialogView,
  type Glyph,
  hasAccessRight,
  iconButton,
  type RoleAccessItem,
  roleAccessItemsModel,
} from "#platform";
import type { AccessRight } from "#services/session/session.ts";

interface Task {
  label: string;
  /** Lies on the trailer. */
  sign: Glyph;
  /** Any of them opens it. */
  rights: readonly AccessRight[];
}
// biome-ignore format: a table is read by its lines
const tasks = {
  "create-trailer-move": { label: "zib.createTrailerMove", sign: "forward", rights: ["ZIB.TRAILER", "ZIB.TRAILER.CREATE_MOVE"] },
  "create-trailer-request": { label: "zib.trailerRequest", sign: "plus", rights: ["ZIB.TRAILER", "ZIB.TRAILER.CREATE_REQUEST"] },
  "trailer-full": { label: "zib.reportTrailerFull", sign: "box", rights: ["ZIB.TRAILER", "ZIB.TRAILER.FULL"] },
  "trailer-free": { label: "zib.reportTrailerFree", sign: "check", rights: ["ZIB.TRAILER", "ZIB.TRAILER.FREE"] },
  "trailer-info": { label: "zib.trailerInformation", sign: "info", rights: ["ZIB.TRAILER.INFORMATION"] },
  "receive-trailer": { label: "zib.receiveTrailer", sign: "down", rights: ["ZIB.RECEIVE.TRAILER"] },
  "change-trailer-position": { label: "zib.trailer-menu.change-trailer-position.button.label", sign: "place", rights: ["ZIB.TRAILER", "ZIB.TRAILER.CHANGE_POSITION"] },
} satisfies Record<string, Task>;
export type TrailerTask = keyof typeof tasks;

const isTrailerEntryHidden = (rights: readonly RoleAccessItem[], task: TrailerTask): boolean =>
  !tasks[task].rights.some((right) => hasAccessRight(rights, right));

/** Of the tasks that a build has, the role may use none. */
export const isTrailerMenuHidden = (
  offered: readonly TrailerTask[],
  rights: readonly RoleAccessItem[],
): boolean => offered.every((task) => isTrailerEntryHidden(rights, task));

export const trailerMenuDialog =
  <Offered extends TrailerTask>(
    offered: readonly Offered[],
    actions: Record<Offered, Action>,
  ): Dialog<object> =>
  () =>
    dialogView({
      id: "trailer-menu-dialog",
      header: { title: "zib.trailer" },
      content: offered.map((task) =>
        iconButton({
          id: task,
          label: tasks[task].label,
          icon: { glyph: "trailer", over: { glyph: tasks[task].sign } },
          hidden: bound([roleAccessItemsModel()], (rights) => isTrailerEntryHidden(rights, task)),
          action: actions[task],
        }),
      ),
    });
