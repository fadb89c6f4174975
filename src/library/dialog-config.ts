import type { DialogConfiguration } from "#services/basics.ts";

/** A true flag for every part that the backend wants shown. */
export type Flags<Enumeration> = { [Member in keyof Enumeration]?: true };
type Enumeration = Readonly<Record<string, unknown>> | null | undefined;
type Names = readonly (string | number)[] | null | undefined;

/** Entries are names of members, in any letter case, or their numbers. Others are ignored. */
function flagsOf<Members extends Enumeration>(names: Names, members: Members): Flags<Members> {
  const listed = new Set(names?.map((name) => String(name).toUpperCase()));
  const flags = Object.keys(members ?? {}).flatMap((name, number) =>
    listed.has(name.toUpperCase()) || listed.has(String(number)) ? [[name, true]] : [],
  );
  return Object.fromEntries(flags);
}

export type DialogConfig<Actions = object, Tabs = object, Controls = object> = {
  actions: Flags<Actions>;
  tabs: Flags<Tabs>;
  dynamicControls: Flags<Controls>;
};

/** What the backend wants a dialog to show, told by the names that the dialog knows. */
export const buildDialogConfig = <
  Actions extends Enumeration,
  Tabs extends Enumeration,
  Controls extends Enumeration,
>(
  // One of the answers spells it without the r.
  record: (DialogConfiguration & { dynamicContols?: string[] }) | null | undefined,
  actions?: Actions,
  tabs?: Tabs,
  controls?: Controls,
): DialogConfig<Actions, Tabs, Controls> => ({
  actions: flagsOf(record?.actions, actions as Actions),
  tabs: flagsOf(record?.tabs, tabs as Tabs),
  dynamicControls: flagsOf(record?.dynamicControls ?? record?.dynamicContols, controls as Controls),
});
