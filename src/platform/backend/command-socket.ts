import { type SocketOptions, StandingSocket } from "./standing-socket.ts";
import { failures, parse, type Reply, replyOf } from "./wire.ts";

/** Sends commands over one socket. Their answers come in any order. */
export class CommandSocket {
  readonly #socket: StandingSocket;
  readonly #waiting = new Map<number, (reply: Reply) => void>();
  #last = 0;

  constructor(options: Omit<SocketOptions, "onMessage" | "onOpen">) {
    this.#socket = new StandingSocket({
      ...options,
      onMessage: (text) => this.#receive(text),
      onClose: (reason) => {
        this.#end({ failure: reason.signedOut ? failures.signedOut : failures.lost });
        options.onClose(reason);
      },
    });
  }

  get isOpen() {
    return this.#socket.isOpen;
  }

  /** `message` is a record, written as text. */
  ask(message: string, signal: AbortSignal): Promise<Reply> {
    const id = ++this.#last;
    return new Promise((answer) => {
      this.#waiting.set(id, answer);
      signal.addEventListener("abort", () => {
        if (this.#waiting.delete(id)) this.renew();
        answer({ failure: failures.lost });
      });
      this.#socket.send(`{"id":${id},${message.slice(1)}`);
    });
  }

  #receive(text: unknown) {
    const record = parse(text);
    const id = Number(record?.["id"]);
    this.#waiting.get(id)?.(replyOf(record));
    this.#waiting.delete(id);
  }

  #end(reply: Reply) {
    for (const answer of this.#waiting.values()) answer(reply);
    this.#waiting.clear();
  }

  /** Unless an answer may still come over it. */
  renew() {
    if (!this.#waiting.size) this.#socket.renew();
  }
  hurry() {
    this.#socket.hurry();
  }

  close() {
    this.#socket.close();
    this.#end({ failure: failures.lost });
  }
}
