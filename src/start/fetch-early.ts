import { app } from "#platform/app.ts";
import { fetchCamera } from "#platform/device/camera.ts";
import { fetchRest } from "#platform/device/start.ts";
import { type Dialog, fetched } from "#platform/dialogs/navigation.ts";
import { signUses } from "#platform/screen/signs.ts";

const idle = () =>
  new Promise((go) =>
    // Not every web view tells when it is idle.
    "requestIdleCallback" in window
      ? requestIdleCallback(go, { timeout: 5000 })
      : setTimeout(go, 200),
  );
/** One dialog brings many files: what the user waits for would stand in line behind them. */
async function giveWay() {
  const isWorking = () => [...app.runs].some((run) => run.isWorking);
  for (let tries = 0; tries < 50 && isWorking(); tries++)
    await new Promise((go) => setTimeout(go, 100));
}
/** A weak line drops files, and no event tells when it is better. */
const nextTry = () =>
  new Promise((go) => {
    addEventListener("online", go, { once: true });
    if (navigator.onLine) setTimeout(go, 30_000);
  });

/** What works where there is no reception, too: photos, signatures, the device's position. */
const tools: (() => Promise<unknown>)[] = [
  () => import("#platform/device/photos.ts"),
  () => import("#platform/screen/inputs/signature-pad.tsx"),
  async () => (await import("#platform/device/sensors.ts")).fetchSensors(),
];
export type LoadWork = () => Promise<{ dialogs: readonly unknown[] }>;

/** A connection may be gone when a dialog is first needed: all are fetched while nothing else is to do. */
export async function fetchEarly(loadWork: LoadWork) {
  void useSigns();
  // What has come before is not fetched again.
  while (!(await fetchAll(loadWork))) await nextTry();
}

async function useSigns() {
  for (const use of signUses()) {
    await idle();
    use();
  }
}

/** One that can't be fetched does not keep the others away. Tells whether all are there. */
async function fetchAll(loadWork: LoadWork) {
  let isComplete = true;
  async function whenIdle<T>(load: () => T | Promise<T>) {
    await idle();
    await giveWay();
    try {
      return await load();
    } catch {
      isComplete = false;
    }
  }
  await whenIdle(() => app.around.texts.fetchMissing?.());
  // While the user types his name: no answer is read without it.
  await whenIdle(fetchRest);
  const work = await whenIdle(loadWork);
  for (const tool of tools) await whenIdle(tool);
  const dialogs = [...(work?.dialogs ?? [])] as Dialog<object>[];
  const fetchNext = async () => {
    for (let next = dialogs.shift(); next; next = dialogs.shift()) {
      const dialog = next;
      await whenIdle(() => fetched(dialog));
    }
  };
  // On a slow line each answer is long on its way; what the user asks for meanwhile still finds room.
  await Promise.all(Array.from({ length: 4 }, fetchNext));
  // What reads codes is as large as all dialogs together.
  await whenIdle(fetchCamera);
  return isComplete;
}
