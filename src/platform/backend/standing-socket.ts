import type { Clock } from "../app.ts";

/** As browsers have it; other places bring their own. */
export type SocketClass = new (address: string) => WebSocket;

/** Code with which the backend closes a socket whose session it does not know. */
export const unknownSession = 4401;

const firstPause = 1_000;
const longestPause = 30_000;

/** Twice the last pause: a backend that starts again is not run over by all devices at once. */
export const longer = (pause: number) => Math.min(pause * 2 || firstPause, longestPause);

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
      this.#pause = 0;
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
    this.#socket = undefined;
    this.isOpen = false;
    this.#isReturn = true;
    if (!signedOut) {
      this.#pause = longer(this.#pause);
      this.#callOff = this.options.clock.after(this.#pause, this.#open);
    }
    this.options.onClose({ signedOut });
  }

  /** The network has gone: what still looks open may have died without a word. */
  renew() {
    this.close();
    this.#isReturn = true;
    this.#open();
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
    const socket = this.#socket;
    this.#socket = undefined;
    this.isOpen = false;
    socket?.close();
  }
}
