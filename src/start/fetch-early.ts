import { type Dialog, fetched } from "../platform/dialogs/navigation.ts";
import { signUses } from "../platform/screen/signs.ts";

const idle = () =>
  new Promise((go) =>
    // Not every web view tells when it is idle.
    "requestIdleCallback" in window
      ? requestIdleCallback(go, { timeout: 5000 })
      : setTimeout(go, 200),
  );

/** Photos and signatures are taken where there is no reception, too. */
const tools = [
  () => import("../platform/device/photos.ts"),
  () => import("../platform/screen/inputs/signature-pad.tsx"),
];

/** A connection may be gone when a dialog is first needed: all are fetched while nothing else is to do. */
export async function fetchEarly(load: () => Promise<{ dialogs: Record<string, unknown> }>) {
  for (const use of signUses()) {
    await idle();
    use();
  }
  await idle();
  const { dialogs } = await load();
  const fetches = Object.values(dialogs).map((dialog) => () => fetched(dialog as Dialog<object>));
  for (const fetchOne of [...tools, ...fetches]) {
    await idle();
    await fetchOne()?.catch(() => {}); // asked for again when it is needed
  }
}
