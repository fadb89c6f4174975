import { type Dialog, fetched } from "../platform/dialogs/navigation.ts";

const idle = () =>
  new Promise((go) =>
    // Not every web view tells when it is idle.
    "requestIdleCallback" in window
      ? requestIdleCallback(go, { timeout: 5000 })
      : setTimeout(go, 200),
  );

/** Photos, signatures and positions are wanted most where there is no connection. */
const tools = [
  () => import("../platform/device/photos.ts"),
  () => import("../platform/device/sensors.ts"),
  () => import("../platform/screen/inputs/signature-pad.tsx"),
];

/** A connection may be gone when something is first needed: all is fetched while nothing else is to do. */
export async function fetchEarly(load: () => Promise<{ dialogs: Record<string, unknown> }>) {
  await idle();
  const { dialogs } = await load();
  const parts = Object.values(dialogs).map((dialog) => () => fetched(dialog as Dialog<object>));
  for (const part of [...tools, ...parts]) {
    await idle();
    await part()?.catch(() => {}); // gone already: whoever needs it asks again
  }
}
