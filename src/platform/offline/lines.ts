// Where each kept command stands:
//
//     in turn    before anything else that is sent, oldest first
//     aside      behind all that, and beside what the user does: photos, which take minutes on a weak line, and what was
//                passed over, because it never got an answer
//     held       behind one that goes aside: it was done later to the same unit, or to what that one creates
import type { KeptCommand } from "./command-store.ts";

type Given = Omit<KeptCommand, "number">;

export function lineUp(
  commands: readonly KeptCommand[],
  isPhotos: (command: KeptCommand) => boolean,
) {
  const inTurn: KeptCommand[] = [];
  const photos: KeptCommand[] = [];
  /** Units, keys and deeds. */
  const held = new Set<string>();
  for (const command of commands) {
    // There may be a thousand, and as a rule none is held.
    const isHeld = held.size > 0 && waitsFor(command).some((one) => held.has(one));
    const waits = command.isPassedOver || isHeld;
    if (!waits && !isPhotos(command)) {
      inTurn.push(command);
      continue;
    }
    if (!waits) photos.push(command);
    for (const one of [...subjectsOf(command), deedOf(command)]) held.add(one);
  }
  return { inTurn, photos, held };
}

/** It goes in turn, or with the photos, unless one of these is held. */
export const waitsFor = (command: Given) => {
  if (command.isSupplement) return [];
  return command.isIndependent ? [deedOf(command)] : subjectsOf(command);
};

/** On photos that only follow depends nothing but what names their key. */
export const subjectsOf = ({ unit, key, isSupplement }: Given) =>
  [!isSupplement && unit, key].flatMap((one) => one || []);

/** An accepted report of a unit makes good an earlier one, but no damage that was refused. */
export const deedOf = ({ unit, request, key }: Given) =>
  unit ? `${request.operation} ${unit} ${key ?? ""}` : request.commandId;
