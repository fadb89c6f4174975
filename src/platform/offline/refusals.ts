import { app } from "../app.ts";
import { tell } from "../feedback.ts";
import type { KeptRefusal, Owner } from "./command-store.ts";

/** What became of a deed whose user has long gone on. It is told until it has been tapped away, also after a restart. */
export class Refusals {
  #all: readonly KeptRefusal[] = [];
  #told = new Set<string>();

  constructor(readonly forget: (commandIds: readonly string[]) => Promise<unknown>) {}

  load(refusals: readonly KeptRefusal[]) {
    this.#all = refusals;
  }
  add(refusal: KeptRefusal) {
    this.#all = [...this.#all, refusal];
  }
  /** The same was accepted later: nobody needs to read of it any more. */
  makeGood(deed: string) {
    const isSame = (refusal: KeptRefusal) => refusal.deed === deed;
    for (const { commandId: about } of this.#all.filter(isSame)) tell({ message: "", about });
    this.#drop(isSame);
  }

  /** Somebody else has signed in: what stood on the screen is gone. */
  tellAnew() {
    this.#told.clear();
  }
  /** Unless a later command may still make it good. */
  tell(here: Owner, isAwaited: (deed: string) => boolean) {
    for (const refusal of this.#all) {
      const { commandId, deed, owner } = refusal;
      if (this.#told.has(commandId) || isAwaited(deed)) continue;
      if (owner && !isSameBackend(owner, here)) continue;
      this.#told.add(commandId);
      const onDismiss = () => this.#drop((one) => one.commandId === commandId);
      tell({
        message: textOf(refusal, here),
        type: "ERROR",
        sticky: "everywhere",
        about: commandId,
        onDismiss,
      });
    }
  }
  #drop(isDone: (refusal: KeptRefusal) => boolean) {
    const done = this.#all.filter(isDone).map(({ commandId }) => commandId);
    if (!done.length) return;
    this.#all = this.#all.filter((refusal) => !isDone(refusal));
    this.forget(done).catch((reason) =>
      app.log("warn", `A refusal stays on the device: ${reason}`),
    );
  }
}

export const isSameBackend = (one: Omit<Owner, "user">, other: Omit<Owner, "user">) =>
  one.host === other.host && one.tenant === other.tenant;

/** Somebody else's deed is told with his name. */
export const nameOf = ({ unit = "", owner }: Pick<KeptRefusal, "unit" | "owner">, here: Owner) =>
  owner && owner.user !== here.user ? `${unit} (${owner.user})`.trim() : unit;

function textOf(refusal: KeptRefusal, here: Owner) {
  const { translate } = app.around.texts;
  return translate("bxl.keptCommandRefused", nameOf(refusal, here), translate(refusal.message));
}
