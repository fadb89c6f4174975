import { type Dialog, fetched } from "../platform/dialogs/navigation.ts";

const idle = () =>
  new Promise((go) =>
    // Not every web view tells when it is idle.
    "requestIdleCallback" in window
      ? requestIdleCallback(go, { timeout: 5000 })
      : setTimeout(go, 200),
  );

/** A connection may be gone when a dialog is first needed: all are fetched while nothing else is to do. */
export async function fetchEarly(load: () => Promise<{ dialogs: Record<string, unknown> }>) {
  await idle();
  const { dialogs } = await load();
  for (const dialog of Object.values(dialogs)) {
    await idle();
    await fetched(dialog as Dialog<object>)?.catch(() => {}); // asked for again when it is opened
  }
}
