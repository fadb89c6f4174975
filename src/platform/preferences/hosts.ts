import { app } from "../app.ts";
import { log } from "../feedback.ts";
import { type DataModel, modelOf } from "../models/model.ts";
import { localStorageValue } from "../models/stored-values.ts";

/** A server that users can work on. */
export interface Host {
  name: string;
  /** "https://yard.example", without a slash at the end. */
  address: string;
  tenant?: string;
  type?: string;
  /** Whose words it uses. */
  customer?: string;
}

/** Those that the user has added himself. */
export const ownHosts = localStorageValue<Host[]>("rn5.hosts", []);
export const hostSetting = localStorageValue<Host>("rn5.host");
/** Those that the company has put on its devices. */
export const managedHosts: DataModel<Host[]> = modelOf<Host[]>([]);

/** A complete address of a server; nothing when the text can't be one. */
export function addressOf(text: string): string | undefined {
  const typed = text.trim();
  try {
    const address = new URL(/^[a-z]+:\/\//i.test(typed) ? typed : `https://${typed}`);
    const isServer = /^https?:$/.test(address.protocol) && !address.username;
    return isServer ? address.origin + address.pathname.replace(/\/+$/, "") : undefined;
  } catch {
    return undefined;
  }
}

const members = ["name", "tenant", "type", "customer"] as const;
/** From a record with the members of a host. */
function hostIn(record: Partial<Record<keyof Host, unknown>> | null): Host | undefined {
  const address = addressOf(String(record?.address ?? ""));
  if (!address) return undefined;
  const texts = members.flatMap((name) => (record![name] ? [[name, String(record![name])]] : []));
  return { name: new URL(address).host, ...Object.fromEntries(texts), address };
}
/** From a QR code: a record in JSON, or the address alone. */
export function readHost(code: string): Host | undefined {
  try {
    return hostIn(JSON.parse(code));
  } catch {
    // A vehicle's number would pass for the name of a server.
    return /^\s*https?:/i.test(code) ? hostIn({ address: code }) : undefined;
  }
}

export async function readManagedHosts() {
  try {
    const servers = (await app.around.device.managedServers()) as Parameters<typeof hostIn>[0][];
    managedHosts.value = servers.flatMap((server) => hostIn(server) ?? []);
  } catch (reason) {
    log.info(`No managed servers: ${reason}`);
  }
}

export const allHosts = (): Host[] => [
  ...app.definition.configuration.servers,
  ...managedHosts.value,
  ...ownHosts.value,
];

const isSame = (one: Host, other: Host | undefined) =>
  one.address === other?.address && one.tenant === other.tenant;

/** The chosen one while it is still offered, else the first; without any the one that the page came from. */
export function currentHost(): Host {
  const hosts = allHosts();
  const chosen = hosts.find((host) => isSame(host, hostSetting.value)) ?? hosts[0];
  return chosen ?? { name: "", address: app.around.device.origin };
}

/** For what is kept on the device: users and visits of another one may have the same names. */
export function currentBackend(): string {
  const { address, tenant } = currentHost();
  return tenant ? `${address} ${tenant}` : address;
}

/** In the place of the one it was, when that is one of the user's own. */
export function keepHost(host: Host, before?: Host) {
  const others = ownHosts.value.filter((one) => one !== before && !isSame(one, host));
  ownHosts.value = [...others, host];
  hostSetting.value = host;
}
export function removeHost(host: Host) {
  ownHosts.value = ownHosts.value.filter((one) => one !== host);
  hostSetting.value = allHosts()[0];
}
