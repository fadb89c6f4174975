// Handhelds in closed yards keep the web view that they came with. A Chromium of that time can be had as a package; it is
// too old for the tool that drives the other browsers, and speaks only the protocol below it.
import { execFileSync, spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { brotliDecompressSync } from "node:zlib";
import type { Page } from "playwright-core";
import { WebSocket } from "ws";
import { root } from "../scripts/prepare.mjs";

const oldest = {
  package: "chrome-aws-lambda@1.20.4",
  sha512:
    "+zuq/BO9TpAvlXIpyGto6YytnEe0NBpZS5HVGnaMqRhL0cagDEhrzAYqaQfK4HZnafA7HW1wkFacl7CAI990LQ==",
};

/** Fetches the package, unless there is no line to the registry, or a bad one. */
function fetchPackage(folder: string) {
  const words = ["pack", oldest.package, "--silent", "--fetch-retries=0"];
  try {
    const name = execFileSync("npm", [...words, "--pack-destination", folder], {
      encoding: "utf8",
      timeout: 30_000,
    });
    return join(folder, name.trim());
  } catch {
    console.warn(`${oldest.package} can't be fetched: no journey in an old web view.`);
    return undefined;
  }
}

/** Chromium 78, unpacked once. */
function findOldBrowser() {
  const folder = join(root, "node_modules/.cache/old-web-view");
  const file = join(folder, "chromium");
  if (existsSync(file)) return file;
  mkdirSync(folder, { recursive: true });
  const packed = fetchPackage(folder);
  if (!packed) return undefined;
  const sum = createHash("sha512").update(readFileSync(packed)).digest("base64");
  if (sum !== oldest.sha512) throw new Error(`${oldest.package} is not the one that was looked at`);
  execFileSync("tar", ["xf", packed, "-C", folder, "package/bin/chromium.br"]);
  const program = brotliDecompressSync(readFileSync(join(folder, "package/bin/chromium.br")));
  // Whole at once: a run that is broken off leaves nothing that looks like a browser.
  writeFileSync(`${file}.new`, program, { mode: 0o755 });
  renameSync(`${file}.new`, file);
  rmSync(packed);
  rmSync(join(folder, "package"), { recursive: true });
  return file;
}

type Send = (method: string, parameters?: object) => Promise<Record<string, never>>;

/** A page of the old browser, and how to end it. Nothing if the browser can't be had. */
export async function openOldPage(): Promise<{ send: Send; close(): Promise<void> } | undefined> {
  const program = findOldBrowser();
  if (!program) return undefined;
  const profile = await mkdtemp(join(tmpdir(), "old-web-view-"));
  const isRoot = process.getuid?.() === 0;
  const browser = spawn(program, [
    ...(isRoot ? ["--no-sandbox"] : []),
    "--disable-gpu",
    "--hide-scrollbars", // a handheld shows none that take room
    "--remote-debugging-port=0",
    `--user-data-dir=${profile}`,
    "--window-size=360,740",
    "about:blank",
  ]);
  const port = await new Promise<string>((found, failed) => {
    let said = "";
    browser.on("error", failed);
    browser.on("exit", () => failed(new Error(said)));
    browser.stderr.on("data", (part) => {
      said += part;
      const [, heard] = /DevTools listening on ws:\/\/[^:]+:(\d+)/.exec(said) ?? [];
      if (heard) found(heard);
    });
  });
  let page: { webSocketDebuggerUrl: string } | undefined;
  // It listens before its page is there.
  while (!page) [page] = await (await fetch(`http://127.0.0.1:${port}/json/list`)).json();
  const socket = new WebSocket(page.webSocketDebuggerUrl);
  await new Promise((open) => socket.once("open", open));
  const waiting = new Map<number, (reply: never) => void>();
  socket.on("message", (text) => {
    const { id, result } = JSON.parse(String(text));
    waiting.get(id)?.(result as never);
  });
  let calls = 0;
  return {
    send: (method, params = {}) =>
      new Promise((done) => {
        const id = ++calls;
        waiting.set(id, done);
        socket.send(JSON.stringify({ id, method, params }));
      }),
    async close() {
      const gone = new Promise((done) => browser.once("exit", done));
      browser.kill();
      await gone;
      // Its helpers may still write for a moment.
      await rm(profile, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
    },
  };
}
/** The same for a page of today's browser. */
export async function speakPlainly(page: Page): Promise<Send> {
  const session = await page.context().newCDPSession(page);
  return session.send.bind(session) as unknown as Send;
}

/** A busy machine takes its time. */
const patience = 30_000;

/** What a user does, in the words that every Chromium knows. */
export class PlainHands {
  constructor(readonly send: Send) {}

  /** Waits until `find`, run in the page, gives something. */
  async wait<Found>(find: string): Promise<Found> {
    for (const end = Date.now() + patience; Date.now() < end; ) {
      const { result } = (await this.send("Runtime.evaluate", {
        expression: `(() => { ${help} return ${find}; })()`,
        returnByValue: true,
      }).catch(() => ({}))) as { result?: { value?: Found } };
      if (result?.value) return result.value;
      await new Promise((done) => setTimeout(done, 50));
    }
    throw new Error(`Not there: ${find}`);
  }
  sees = (text: string) => this.wait<boolean>(`document.body.innerText.includes(${quoted(text)})`);
  /** Where the finger comes down, as soon as nothing lies above. */
  async tap(find: string) {
    const look = () => this.wait<{ x: number; y: number }>(`spot(${find})`);
    await look();
    await new Promise((done) => setTimeout(done, 600)); // nobody taps on what he has not seen yet
    const at = { ...(await look()), button: "left", clickCount: 1 };
    await this.send("Input.dispatchMouseEvent", { type: "mousePressed", ...at });
    await this.send("Input.dispatchMouseEvent", { type: "mouseReleased", ...at });
  }
  tapOn = (id: string) => this.tap(`at(${quoted(id)})`);
  async choose(id: string, title: string) {
    await this.tapOn(id);
    await this.tap(`choice(${quoted(title)})`);
  }
  async type(id: string, text: string) {
    await this.tap(`at(${quoted(id)}, "input")`);
    for (const key of text) await this.send("Input.dispatchKeyEvent", { type: "char", text: key });
  }
  /** As a scanner sends it. */
  async scan(code: string) {
    const enter = { key: "Enter", code: "Enter", windowsVirtualKeyCode: 13, text: "\r" };
    const keys = [...[...code].map((key) => ({ key, text: key })), enter];
    await Promise.all(
      keys.flatMap((key) => [
        this.send("Input.dispatchKeyEvent", { type: "keyDown", ...key }),
        this.send("Input.dispatchKeyEvent", { type: "keyUp", ...key, text: undefined }),
      ]),
    );
  }
}
const quoted = (text: string) => JSON.stringify(text);

const help = `
  const isSeen = (element) => element.getClientRects().length > 0;
  const at = (id, inner = "button") => {
    const place = [...document.querySelectorAll('[data-id="' + id + '"]')].filter(isSeen).pop();
    return place && (place.querySelector(inner) || place);
  };
  const choice = (title) => [...document.querySelectorAll(".sheet *")].filter(
    (one) => isSeen(one) && one.textContent === title).pop();
  const spot = (element) => {
    if (!element || element.disabled) return;
    element.scrollIntoView({ block: "nearest" });
    const { left, top, width, height } = element.getBoundingClientRect();
    const x = left + width / 2, y = top + height / 2, above = document.elementFromPoint(x, y);
    return above && (element.contains(above) || above.contains(element)) ? { x, y } : undefined;
  };`;
