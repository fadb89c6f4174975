// Hands on what the app before this one has left in the web view. The app that opens this page calls the functions
// below and fetches the data piece by piece. A remembered login is among it: no stored value is written anywhere.
import { exportDatabase, openDatabase } from "./database-export.ts";

const databaseName = "VudaZoravav";
const storeName = "LokiAKV";
/** Characters that one call can take along. */
const chunkLength = 4096;
/** Of keys in local storage, in any letter case. */
const prefixes = [
  "general",
  "scanning",
  "rn5",
  "quorelapp",
  "soundsandvibrations",
  "language",
  "android",
  "login.username",
  "login.password",
  "login.rememberme",
];

const chunks: string[] = [];
/** -1 until all chunks are there, or it is clear that there are none. */
let chunkCount = -1;
let hasBegun = false;

const getChunkCount = () => chunkCount;
const getChunk = (index: number): string | undefined => chunks[index];

const getLocalStorageData = () =>
  Array.from({ length: localStorage.length }, (_, index) => localStorage.key(index)!)
    .filter((key) => prefixes.some((prefix) => key.toLowerCase().startsWith(prefix)))
    .map((key) => ({ key, value: localStorage.getItem(key) }));

function signalDone() {
  chunkCount = chunks.length;
  console.info(`Migration: ${chunkCount} chunks`);
  location.hash = "#done";
}

async function readDatabase() {
  const database = await openDatabase(databaseName);
  try {
    if (database.objectStoreNames.contains(storeName)) return await exportDatabase(database);
    console.info("Migration: there is no old data");
    return "";
  } finally {
    database.close();
  }
}

async function handOn() {
  try {
    const json = await readDatabase();
    for (let start = 0; start < json.length; start += chunkLength)
      chunks.push(json.slice(start, start + chunkLength));
  } catch (error) {
    // Its message may quote what was stored.
    console.warn(`Migration: the old data can't be read (${(error as Error | null)?.name})`);
  }
  signalDone();
}
/** Once: a second call would hand on everything twice. */
function dumpIndexDbToIab() {
  if (!hasBegun) void handOn();
  hasBegun = true;
}

Object.assign(window, { dumpIndexDbToIab, getChunkCount, getChunk, getLocalStorageData });
dumpIndexDbToIab();
