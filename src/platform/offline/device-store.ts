import { type DBSchema, type IDBPDatabase, openDB } from "idb";
import type { CommandStore, KeptCommand, KeptRefusal } from "./command-store.ts";

interface Schema extends DBSchema {
  commands: { key: number; value: KeptCommand };
  /** What the commands ask for, by their numbers. */
  records: { key: number; value: unknown };
  keys: { key: string; value: string | undefined };
  refusals: { key: string; value: KeptRefusal };
}
const name = "kept-commands";
const layout = {
  commands: { keyPath: "number" },
  records: {},
  keys: {},
  refusals: { keyPath: "commandId" },
} as const;
const stores = Object.keys(layout) as (keyof typeof layout)[];
type Database = IDBPDatabase<Schema>;

/**
 * Whatever version stands on the device. Stores are only ever added: what one version of the app has kept, an older or a
 * newer one still sends.
 */
async function open(onClose: () => void, version?: number): Promise<Database> {
  const database = await new Promise<Database>((opened, fail) => {
    openDB<Schema>(name, version, {
      upgrade(before) {
        for (const store of stores)
          if (!before.objectStoreNames.contains(store))
            before.createObjectStore(store, layout[store]);
      },
      blocked: () => fail("Another page holds the database"),
      // Another page may want to add a store.
      blocking(_, __, { target }) {
        (target as IDBDatabase).close();
        onClose();
      },
      terminated: onClose,
    }).then(opened, fail);
  });
  if (stores.every((store) => database.objectStoreNames.contains(store))) return database;
  database.close();
  return open(onClose, database.version + 1);
}

/** In the browser's database, which outlives page and battery. */
export async function openDeviceStore(): Promise<CommandStore> {
  let opened: Promise<Database> | undefined;
  const database = () => {
    opened ??= open(() => {
      opened = undefined;
    }).catch((reason) => {
      opened = undefined;
      throw reason;
    });
    return opened;
  };
  /** Ends when it has reached the disk, not only the system's memory. */
  const write = async () =>
    (await database()).transaction(stores, "readwrite", { durability: "strict" });
  await database();
  // Or the browser may clear it away when the device runs out of room.
  void globalThis.navigator?.storage?.persist?.();

  return {
    async load() {
      const read = (await database()).transaction(stores);
      const [commands, made, real, refusals] = await Promise.all([
        read.objectStore("commands").getAll(),
        read.objectStore("keys").getAllKeys(),
        read.objectStore("keys").getAll(),
        read.objectStore("refusals").getAll(),
      ]);
      return { commands, keys: made.map((key, index) => [key, real[index]]), refusals };
    },
    async add({ request: { record, ...request }, ...command }, madeKey) {
      const change = await write();
      const commands = change.objectStore("commands");
      const last = await commands.openKeyCursor(null, "prev");
      // No number comes twice: a page that has not looked for long would take one command for another.
      const number = Math.max(Date.now(), (last?.key ?? 0) + 1);
      const kept = { ...command, request, number };
      const keys = change.objectStore("keys");
      const isNewKey = madeKey !== undefined && (await keys.getKey(madeKey)) === undefined;
      await Promise.all([
        commands.add(kept),
        change.objectStore("records").add(record, number),
        isNewKey && keys.put(undefined, madeKey),
        change.done,
      ]);
      return kept;
    },
    async read({ number }) {
      const read = (await database()).transaction(stores);
      const command = await read.objectStore("commands").get(number);
      if (!command) return undefined;
      // Commands that were kept before records stood apart hold their own.
      return { record: await read.objectStore("records").get(number), ...command.request };
    },
    async change(command) {
      const change = await write();
      const commands = change.objectStore("commands");
      const isThere = (await commands.getKey(command.number)) !== undefined;
      await Promise.all([isThere && commands.put(command), change.done]);
    },
    async settle({ number }, { refusal, key } = {}) {
      const change = await write();
      await Promise.all([
        change.objectStore("commands").delete(number),
        change.objectStore("records").delete(number),
        refusal && change.objectStore("refusals").put(refusal),
        key && change.objectStore("keys").put(key[1], key[0]),
        change.done,
      ]);
    },
    async forgetRefusals(commandIds) {
      const change = await write();
      const refusals = change.objectStore("refusals");
      await Promise.all([...commandIds.map((id) => refusals.delete(id)), change.done]);
    },
    async forgetKeys() {
      const change = await write();
      await Promise.all([change.objectStore("keys").clear(), change.done]);
    },
    // Older web views have no locks. There the backend alone sees to it that nothing is done twice.
    alone: async (work) =>
      globalThis.navigator?.locks ? navigator.locks.request(name, work) : work(),
  };
}
