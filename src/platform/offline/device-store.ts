import { type DBSchema, openDB } from "idb";
import type { CommandStore, KeptCommand } from "./kept-commands.ts";

interface Schema extends DBSchema {
  commands: { key: number; value: KeptCommand };
  keys: { key: string; value: string | undefined };
}

/** In the browser's database, since commands carry photos. One record is written for each command. */
export async function openDeviceStore(): Promise<CommandStore> {
  const database = await openDB<Schema>("kept-commands", 1, {
    upgrade(fresh) {
      fresh.createObjectStore("commands", { keyPath: "number" });
      fresh.createObjectStore("keys");
    },
  });
  return {
    async load() {
      const [commands, made, real] = await Promise.all([
        database.getAll("commands"),
        database.getAllKeys("keys"),
        database.getAll("keys"),
      ]);
      return { commands, keys: made.map((key, index) => [key, real[index]]) };
    },
    async add(command) {
      await database.add("commands", command);
    },
    remove: (number) => database.delete("commands", number),
    async setKey(made, real) {
      await database.put("keys", real, made);
    },
    forgetKeys: () => database.clear("keys"),
  };
}
