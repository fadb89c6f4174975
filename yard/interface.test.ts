import { readFileSync } from "node:fs";
import { afterAll, beforeAll, expect, test } from "vitest";
import { WebSocket } from "ws";
import { serve } from "./serve.ts";
import { Yard } from "./yard.ts";

// Whoever connects a real backend tries what stands on this page.
const page = readFileSync(new URL("../docs/backend.md", import.meta.url), "utf8");
const session = "863b…";

const yard = new Yard({ password: "yard" });
let served: Awaited<ReturnType<typeof serve>>;
beforeAll(async () => {
  served = await serve({ port: 0, pages: "none", yard, isQuiet: true });
});
afterAll(() => served.close());

const withoutSpaces = (text: string) => text.replace(/\s/g, "");
/** What the page leaves out may be anything. */
function asWritten(text: string) {
  const pattern = withoutSpaces(text.replace(session, "…")).replace(/[.*+?^${}()|[\]\\]/g, "\\$&");
  return new RegExp(`^${pattern.replace(/,?…,?/g, ".*")}$`);
}

test("what the page says to type is answered as it says", async () => {
  const typed = /^curl localhost:8080(\S+)(?: -H '(.+): (.+?)')? -d '([^']+)'\n# (.+)/gm;
  const examples = [...page.matchAll(typed)];
  expect(examples).toHaveLength(page.match(/^curl/gm)!.length);
  for (const [, path, name, value = "", body, answer = ""] of examples) {
    const id = yard.sessions[0]?.id ?? "";
    const headers = name ? { [name]: value.replace(session, id) } : undefined;
    const response = await fetch(served.url + path, { method: "POST", headers, body });
    expect(withoutSpaces(await response.text())).toMatch(asWritten(answer));
  }
});

test("its sockets say what it says", async () => {
  const { id } = yard.signIn("driver");
  const talks = [...page.matchAll(/^`(\/\w+)`.+\n\n```\n((?:[<>] .+\n)+)```/gm)];
  expect(talks.map(([, path]) => path)).toEqual(["/push", "/cmd"]);
  for (const [, path, lines = ""] of talks) {
    const socket = new WebSocket(served.url.replace("http", "ws") + path);
    const heard: string[] = [];
    socket.on("message", (text) => heard.push(withoutSpaces(String(text))));
    await new Promise((open) => socket.on("open", open));
    for (const line of lines.trim().split("\n")) {
      const text = line.slice(2);
      if (line.startsWith(">")) socket.send(text.replace(session, id));
      else {
        await expect.poll(() => yard.devices).toBe(1);
        if (path === "/push") yard.push("RESOURCEINFORMATION", "TRK-1");
        await expect.poll(() => heard.shift()).toMatch(asWritten(text));
      }
    }
    socket.close();
    await expect.poll(() => yard.devices).toBe(0);
  }
});
