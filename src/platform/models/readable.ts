/** Anything whose value can be asked now, and followed where it is shown. */
export abstract class Readable<T> {
  abstract readonly value: T;
}

export const isReadable = (part: unknown): part is Readable<unknown> => part instanceof Readable;

/** A literal, or something that is followed. */
export type Source<T> = T | Readable<T>;

export const read = <T>(source: Source<T>): T => (isReadable(source) ? source.value : source) as T;
