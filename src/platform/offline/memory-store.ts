import type { CommandStore, KeptCommand } from "./kept-commands.ts";

/** For tests, and for browsers that let a page keep nothing. */
export class MemoryStore implements CommandStore {
  readonly commands = new Map<number, KeptCommand>();
  readonly keys = new Map<string, string | undefined>();

  async load() {
    return { commands: [...this.commands.values()], keys: [...this.keys] };
  }
  async add(command: KeptCommand) {
    this.commands.set(command.number, structuredClone(command));
  }
  async remove(number: number) {
    this.commands.delete(number);
  }
  async setKey(made: string, real: string | undefined) {
    this.keys.set(made, real);
  }
  async forgetKeys() {
    this.keys.clear();
  }
}
