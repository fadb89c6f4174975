/** Members that are sent by their own names: `ResourceStatus.BUSY` is "BUSY". */
/* @__NO_SIDE_EFFECTS__ */
export function members<const Name extends string>(
  ...names: Name[]
): { readonly [Member in Name]: Member } {
  return Object.fromEntries(names.map((name) => [name, name])) as { [Member in Name]: Member };
}

/** What goes over the wire for any member. */
export type Value<Enumeration> = Enumeration[keyof Enumeration];
