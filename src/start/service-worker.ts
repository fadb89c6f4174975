// Keeps every file of its release on the device, and of the languages those that somebody has chosen. A page that stays
// open over a new release, or far from any reception, still finds what it loads late; the release before goes when its
// last page has been closed.

/** Written in by the build. */
declare const release: { name: string; files: string[]; languages: Record<string, string[]> };

interface Lasting extends Event {
  waitUntil(work: Promise<unknown>): void;
}
interface Install extends Lasting {
  addRoutes?(route: object): Promise<void>;
}
interface Asked extends Lasting {
  request: Request;
  preloadResponse?: Promise<Response | undefined>;
  respondWith(response: Promise<Response>): void;
}
const worker = self as unknown as {
  registration: ServiceWorkerRegistration;
  clients: { claim(): Promise<void> };
  addEventListener<Kind extends Event>(name: string, hear: (event: Kind) => void): void;
};

/** Pages below another path of the same server keep files of their own. */
const prefix = `release ${worker.registration.scope} `;
const cacheName = prefix + release.name;
const hasHash = (file: string) => file.startsWith("assets/");

/** Many servers send their first page in the place of a file that has gone: a page in the place of a script ends the app. */
const isItself = (file: string, answer: Response) =>
  answer.ok && file.endsWith(".html") === /html/.test(answer.headers.get("Content-Type") ?? "");

async function fetchFile(file: string) {
  const answer = await fetch(file, { cache: hasHash(file) ? "default" : "no-cache" });
  if (isItself(file, answer)) return answer;
  throw new Error(`${file} has gone`); // all that is missing is fetched at the next start
}

/** One by one, so that the work comes first on a weak line. What the last try has brought stays. */
async function keep(files: readonly string[]) {
  const cache = await caches.open(cacheName);
  for (const file of files) {
    if (await cache.match(file)) continue;
    const unchanged = hasHash(file) && (await caches.match(file));
    await cache.put(file, unchanged || (await fetchFile(file)));
  }
}

/** Under this name the cache tells which languages belong to it. */
const languageMark = (key: string) => `language/${key}`;
async function keepLanguage(key: string) {
  await keep(release.languages[key] ?? []);
  const cache = await caches.open(cacheName);
  await cache.put(languageMark(key), new Response());
}
/** A new release speaks what the last one did. */
async function keepAll() {
  await keep(release.files);
  for (const key of Object.keys(release.languages))
    if (await caches.match(languageMark(key))) await keepLanguage(key);
}
worker.addEventListener<Install>("install", (event) => {
  event.waitUntil(keepAll());
  // Commands don't wait for the worker to wake up.
  void event.addRoutes?.({ condition: { requestMethod: "POST" }, source: "network" });
});

/** A page tells which language it speaks. */
worker.addEventListener<Lasting & { data: string }>("message", (event) =>
  event.waitUntil(keepLanguage(event.data)),
);

async function takeOver() {
  for (const name of await caches.keys())
    if (name.startsWith(prefix) && name !== cacheName) await caches.delete(name);
  await worker.registration.navigationPreload?.enable();
  await worker.clients.claim();
}
worker.addEventListener<Lasting>("activate", (event) => event.waitUntil(takeOver()));

/** Milliseconds that a page may be on its way before the one on the device opens. */
const patience = 3_000;

const keptFile = (file: string) => caches.match(file, { ignoreVary: true });

/** The newest page, where there is a line. */
async function page({ request, preloadResponse }: Asked, file: string) {
  const fresh = Promise.resolve(preloadResponse).then((early) => early ?? fetch(request));
  const isLate = new Promise<undefined>((go) => setTimeout(go, patience));
  const inTime = await Promise.race([fresh, isLate]).catch(() => undefined);
  return inTime?.ok ? inTime : ((await keptFile(file)) ?? fresh);
}
const fileWithHash = async (request: Request, file: string) =>
  (await keptFile(file)) ?? fetch(request);

worker.addEventListener<Asked>("fetch", (event) => {
  const { url, method, mode } = event.request;
  const { scope } = worker.registration;
  if (method !== "GET" || !url.startsWith(scope)) return;
  const file = url.slice(scope.length).replace(/[?#].*/, "") || "index.html";
  if (hasHash(file)) event.respondWith(fileWithHash(event.request, file));
  else if (mode === "navigate" && release.files.includes(file))
    event.respondWith(page(event, file));
});
