import { does } from "../actions/step.ts";
import { app } from "../app.ts";
import { begin } from "../dialogs/surface.ts";
import type { KeptCommand, Owner } from "./command-store.ts";
import { askToSendAgain } from "./photos.ts";
import { nameOf } from "./refusals.ts";

interface Refused {
  command: KeptCommand;
  reason?: string;
}

/** They stay on the device until the user has said whether they go again, or until the next sign-in shows the same. */
export class RefusedPhotos {
  readonly #all = new Set<KeptCommand["number"]>();
  #unasked: readonly Refused[] = [];

  constructor(
    readonly decide: (photos: readonly KeptCommand[], isMeantAgain: boolean) => Promise<unknown>,
  ) {}

  has = ({ number }: KeptCommand) => this.#all.has(number);
  add(command: KeptCommand, reason?: string) {
    this.#all.add(command.number);
    this.#unasked = [...this.#unasked, { command, reason }];
  }
  forget() {
    this.#all.clear();
    this.#unasked = [];
  }
  /** About all together: there may be many, refused for one reason. */
  ask(here: Owner) {
    const refused = this.#unasked;
    if (!refused.length) return;
    this.#unasked = [];
    const photos = refused.map(({ command }) => command);
    const names = new Set(photos.map((one) => nameOf(one, here)));
    const reasons = refused.map(({ reason }) => reason);
    const decide = (isMeantAgain: boolean) =>
      does(() => {
        for (const { number } of photos) this.#all.delete(number);
        this.decide(photos, isMeantAgain).catch((reason) =>
          app.log("warn", `Refused photos stay on the device: ${reason}`),
        );
      });
    const answers = { again: decide(true), otherwise: decide(false) };
    begin("view", {}, askToSendAgain([...names].join("\n"), reasons, answers));
  }
}
