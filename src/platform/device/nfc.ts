import { scan } from "../dialogs/queue.ts";
import { log } from "../feedback.ts";
import { NfcReader } from "./plugins.ts";
import { isNative } from "./this-device.ts";

/** The part of Web NFC that is used here; few browsers have it. */
interface TagRecord {
  recordType: string;
  encoding?: string;
  data?: DataView;
}
interface TagReader extends EventTarget {
  scan(options: { signal: AbortSignal }): Promise<void>;
}
interface TagReading extends Event {
  serialNumber: string;
  message: { records: readonly TagRecord[] };
}
declare const NDEFReader: new () => TagReader;

const readable = ["text", "url", "absolute-url"];
/** What is written on the tag; an empty one is known by its number. */
function textOf({ message, serialNumber }: TagReading) {
  const record = message.records.find(({ recordType }) => readable.includes(recordType));
  return record ? new TextDecoder(record.encoding).decode(record.data) : serialNumber;
}

function readInBrowser() {
  if (!("NDEFReader" in globalThis)) return () => {};
  const stop = new AbortController();
  const reader = new NDEFReader();
  reader.addEventListener("reading", (event) => scan(textOf(event as TagReading)), stop);
  reader.scan(stop).catch((reason) => log.warn(`Tags can't be read: ${reason}`));
  return () => stop.abort();
}

async function readOnDevice() {
  const listening = await NfcReader.addListener("tag", ({ text }) => scan(text));
  await NfcReader.start();
  return () => Promise.all([listening.remove(), NfcReader.stop()]);
}

/** Until the returned function is called. */
export const readTags = async () => (isNative() ? readOnDevice() : readInBrowser());
