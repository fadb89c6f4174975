import { type AppDefinition, lazyAction, lazyDialog } from "#platform";

export type Work = Pick<AppDefinition, "appDialog" | "startDialog" | "appMenu">;

/** What a user needs once he has signed in is fetched apart: the login form does not wait for it. */
export function lateWork(load: () => Promise<Work>): Work {
  let work: Work | undefined;
  const arrived = async () => {
    work ??= await load();
    return work;
  };
  return {
    appDialog: lazyAction(async () => (await arrived()).appDialog),
    startDialog: lazyDialog(async () => (await arrived()).startDialog),
    appMenu: (globals) => work?.appMenu(globals) ?? { items: [] },
  };
}
