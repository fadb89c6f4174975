import type { BackendRequest } from "../backend/request.ts";

/** Where a request holds the key of something that it creates, and where the answer holds the real one. */
export interface CreatedKey {
  at: string;
  answeredAs: string;
}
/** Whose deed it was, and at which backend: it goes to no other one. */
export interface Owner {
  host: string;
  tenant?: string;
  user: string;
}

/** Plain data: it must still hold when the page has been loaded again and nothing is declared. */
export interface KeptCommand {
  /** Its place in the queue, which the store gives it. */
  number: number;
  /** Without its record: photos are read when they go out. */
  request: Omit<BackendRequest<unknown>, "record"> & { commandId: string };
  /** By the device's clock. */
  givenAt?: number;
  /** Nobody, when it was kept before owners were noted. */
  owner?: Owner;
  /** What the user knows it by, should it be refused. */
  unit?: string;
  createdKey?: CreatedKey;
  /** What stood at the place of the created key. */
  key?: string;
  /** The device's own answer said no in these words: the user knows. */
  refusal?: string;
  /** Nothing but photos of what the backend knows already. */
  isSupplement?: boolean;
  /** Of what was done to its unit, it waits for nothing but the same deed. */
  isIndependent?: boolean;
  /** It was lost so often that others go past it. */
  isPassedOver?: boolean;
}
export type NewCommand = Omit<KeptCommand, "number" | "request" | "isPassedOver"> & {
  request: BackendRequest<unknown> & { commandId: string };
};

export interface KeptRefusal {
  /** Of the command. */
  commandId: string;
  /** What a later command may make good. */
  deed: string;
  owner?: Owner;
  unit?: string;
  message: string;
}

export interface KeptThings {
  /** Oldest first. Some may be of no use: another version of the app may have written them. */
  commands: KeptCommand[];
  /** Keys that the device has made, and the real ones once they are known. */
  keys: [made: string, real: string | undefined][];
  refusals: KeptRefusal[];
}

/** Keeps commands on the device. What is written ends when the device has written it. */
export interface CommandStore {
  load(): Promise<KeptThings>;
  /** `madeKey`: the device has made it for what the command creates. */
  add(command: NewCommand, madeKey?: string): Promise<KeptCommand>;
  /** The whole request; nothing when another page has seen to the command. */
  read(command: KeptCommand): Promise<BackendRequest<unknown> | undefined>;
  /** All but its record, unless another page has seen to it. Needs no room, and holds after a restart. */
  change(command: KeptCommand): Promise<void>;
  /** The command goes, and what has come of it is noted, in one step. */
  settle(
    command: KeptCommand,
    result?: { refusal?: KeptRefusal; key?: [made: string, real: string] },
  ): Promise<void>;
  forgetRefusals(commandIds: readonly string[]): Promise<void>;
  forgetKeys(): Promise<void>;
  /** Of all pages on this device, one sends at a time. */
  alone<T>(work: () => Promise<T>): Promise<T>;
}
