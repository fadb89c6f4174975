import { beforeAll, expect, test } from "vitest";
import { app } from "../app.ts";
import { currentHost, readManagedHosts } from "../preferences/hosts.ts";
import { drive } from "../testing/drive.ts";
import { ScriptedBackend } from "../testing/script.ts";
import { thisDevice } from "./this-device.ts";

// The page of an installed app: the bridge stands there before the first script, and names its plugins.
const plugins: Record<string, Record<string, unknown>> = {
  ZebraPrinter: {
    isConnected: { connected: false },
    discover: { printers: [{ address: "AC:3F" }] },
    connect: {},
    print: {},
  },
  RN5ManagedConfig: { getConfiguredServers: { servers: [{ address: "yard.example" }, {}] } },
  BrantelScanner: { scan: { code: "4711" } },
};
const calls: unknown[] = [];
beforeAll(() => {
  const headers = Object.entries(plugins).map(([name, answers]) => ({
    name,
    methods: Object.keys(answers).map((method) => ({ name: method, rtype: "promise" })),
  }));
  const nativePromise = async (plugin: string, method: string, options: unknown) => {
    calls.push(options ? [method, options] : method);
    return plugins[plugin]![method];
  };
  Object.assign(globalThis, {
    androidBridge: {},
    Capacitor: { PluginHeaders: headers, nativePromise },
  });
});

test("a label finds its way to the printer at hand", async () => {
  await thisDevice.print("^XA^XZ");
  expect(calls.splice(0)).toEqual([
    "isConnected",
    "discover",
    ["connect", { address: "AC:3F" }],
    ["print", { label: "^XA^XZ" }],
  ]);
});

test("the scanner that is built in reads, and the company's server is the one to work on", async () => {
  expect(await thisDevice.readCode()).toBe("4711");
  drive({ send: new ScriptedBackend({}).send });
  app.around.device = thisDevice;
  await readManagedHosts();
  expect(currentHost()).toEqual({ name: "yard.example", address: "https://yard.example" });
});
