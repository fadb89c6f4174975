import type {
  CommandStore,
  KeptCommand,
  KeptRefusal,
  KeptThings,
  NewCommand,
} from "./command-store.ts";

/** For tests: what a device keeps, in the reach of a test. */
export class MemoryStore implements CommandStore {
  readonly commands = new Map<number, KeptCommand>();
  readonly records = new Map<number, unknown>();
  readonly keys = new Map<string, string | undefined>();
  readonly refusals = new Map<string, KeptRefusal>();
  #last = 0;

  async load(): Promise<KeptThings> {
    return {
      commands: [...this.commands.values()],
      keys: [...this.keys],
      refusals: [...this.refusals.values()],
    };
  }
  async add({ request: { record, ...request }, ...command }: NewCommand, madeKey?: string) {
    const kept = { ...command, request, number: ++this.#last };
    this.commands.set(kept.number, kept);
    this.records.set(kept.number, structuredClone(record));
    if (madeKey !== undefined && !this.keys.has(madeKey)) this.keys.set(madeKey, undefined);
    return kept;
  }
  async read({ number }: KeptCommand) {
    const command = this.commands.get(number);
    return command && { ...command.request, record: structuredClone(this.records.get(number)) };
  }
  async change(command: KeptCommand) {
    if (this.commands.has(command.number)) this.commands.set(command.number, command);
  }
  async settle(
    { number }: KeptCommand,
    { refusal, key }: Parameters<CommandStore["settle"]>[1] = {},
  ) {
    this.commands.delete(number);
    this.records.delete(number);
    if (refusal) this.refusals.set(refusal.commandId, refusal);
    if (key) this.keys.set(...key);
  }
  async forgetRefusals(commandIds: readonly string[]) {
    for (const id of commandIds) this.refusals.delete(id);
  }
  async forgetKeys() {
    this.keys.clear();
  }
  alone<T>(work: () => Promise<T>) {
    return work();
  }
}
