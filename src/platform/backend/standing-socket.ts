import type { Clock } from "../app.ts";
import { longer } from "../clock.ts";

/** As browsers have it; other places bring their own. */
export type SocketClass = new (address: string) => WebSocket;

/** Code with which the backend closes a socket whose session it does not know. */
export const unknownSession = 4401;

/** Milliseconds without a doubt, after which the next one counts at once. */
const quietTime = 60_000;

export interface SocketOptions {
  Socket: SocketClass;
  clock: Clock;
  address: string;
  /** Named in the first message, never in the address. */
  session: string;
  /** `isReturn`: it has been away, and may have missed something. */
  onOpen?(isReturn: boolean): void;
  onMessage(text: unknown): void;
  /** Also when it never opened. Unless the session is unknown, it comes back by itself. */
  onClose(reason: { signedOut: boolean }): void;
}

/** Stays open until it is closed here: a lost connection is taken up again, after growing pauses. */
export class StandingSocket {
  isOpen = false;
  #socket?: WebSocket;
  #pause = 0;
  #isReturn = false;
  #callOff = () => {};
  #openedAt = 0;
  /** The next renewal for a doubt, the pause before it, and when the last one was. */
  #renewal?: () => void;
  #doubtPause = 0;
  #renewedAt = -Infinity;

  constructor(readonly options: SocketOptions) {
    this.#open();
  }

  #open = () => {
    const { Socket, address, session, onOpen, onMessage } = this.options;
    const socket = new Socket(address.replace(/^http/, "ws"));
    this.#socket = socket;
    const isCurrent = () => this.#socket === socket;
    socket.addEventListener("open", () => {
      if (!isCurrent()) return;
      this.isOpen = true;
      this.#openedAt = this.options.clock.steady();
      socket.send(JSON.stringify({ session }));
      onOpen?.(this.#isReturn);
    });
    socket.addEventListener("message", ({ data }) => isCurrent() && onMessage(data));
    // Not every web view lets a "close" follow an "error".
    socket.addEventListener("error", () => isCurrent() && this.#lost(false));
    socket.addEventListener("close", ({ code }) => {
      if (isCurrent()) this.#lost(code === unknownSession);
    });
  };

  #lost(signedOut: boolean) {
    const { clock } = this.options;
    // Something in front may open it each time, with nobody behind.
    const hasHeld = this.isOpen && clock.steady() - this.#openedAt > this.#pause;
    this.#socket = undefined;
    this.isOpen = false;
    this.#isReturn = true;
    if (!signedOut) {
      this.#pause = longer(hasHeld ? 0 : this.#pause);
      this.#callOff = clock.after(this.#pause, this.#open);
    }
    this.options.onClose({ signedOut });
  }

  /** The network has gone: what still looks open may have died without a word. */
  renew() {
    this.close();
    this.#isReturn = true;
    this.#open();
  }
  /**
   * Something was lost, and this may have died with it, without a word. But whoever hears of a return reads everything
   * again, and may lose the same again: from the second renewal on there are growing pauses.
   */
  doubt() {
    const { clock } = this.options;
    const age = clock.steady() - this.#renewedAt;
    if (age > quietTime) this.#doubtPause = 0;
    this.#renewal ??= clock.after(Math.max(this.#doubtPause - age, 0), () => {
      this.#renewedAt = clock.steady();
      this.#doubtPause = longer(this.#doubtPause);
      this.renew();
    });
  }
  /** Does not wait for the next attempt: the network is back. */
  hurry() {
    if (!this.isOpen) this.renew();
  }

  send(text: string) {
    this.#socket?.send(text);
  }

  close() {
    this.#callOff();
    this.#renewal?.();
    this.#renewal = undefined;
    const socket = this.#socket;
    this.#socket = undefined;
    this.isOpen = false;
    socket?.close();
  }
}
