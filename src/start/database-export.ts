const answered = <Answer>(request: IDBRequest<Answer>) =>
  new Promise<Answer>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** Creates an empty one where there is none. */
export const openDatabase = (name: string) => answered(indexedDB.open(name));

/** Half an emoji does not survive the way out of the page: whatever is not ASCII is written as "\u…". */
const toAscii = (json: string) =>
  json.replace(
    /[\u0080-\uffff]/g,
    (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, "0")}`,
  );

/** All stores as they are at one moment, as JSON: `{ store: [{ key, value }] }`. */
export async function exportDatabase(database: IDBDatabase): Promise<string> {
  const names = [...database.objectStoreNames];
  const moment = database.transaction(names);
  const stores = names.map(async (name) => {
    const store = moment.objectStore(name);
    const [keys, values] = await Promise.all([
      answered(store.getAllKeys()),
      answered(store.getAll()),
    ]);
    return [name, keys.map((key, index) => ({ key, value: values[index] }))];
  });
  return toAscii(JSON.stringify(Object.fromEntries(await Promise.all(stores))));
}
