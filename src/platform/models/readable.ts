/** Nothing where an answer is there, or nothing was asked. */
export type LoadState = "loading" | "failed" | undefined;

/** Anything whose value can be asked now, and followed where it is shown. */
export abstract class Readable<T> {
  abstract readonly value: T;
  /** How its request stands; polling does not count. Followed like the value. */
  get load(): LoadState {
    return undefined;
  }
}

export const isReadable = (part: unknown): part is Readable<unknown> => part instanceof Readable;

/** A literal, or something that is followed. */
export type Source<T> = T | Readable<T>;

export const loadOf = (source: unknown): LoadState =>
  isReadable(source) ? source.load : undefined;

export const read = <T>(source: Source<T>): T => (isReadable(source) ? source.value : source) as T;
