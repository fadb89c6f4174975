import { useEffect, useState } from "preact/hooks";
import { textOf } from "../models/bound.ts";

/** What an `img` takes: the backend sends bare image codes, too. */
export function pictureAddress(picture: string): string {
  if (/^(data:|https?:|blob:|\.{1,2}\/|[\w./-]+\.(png|jpe?g|svg|gif|webp)$)/i.test(picture))
    return picture;
  // The code of each format begins with its first bytes.
  const format = { i: "png", R: "gif", P: "svg+xml", U: "webp" }[picture[0] ?? ""] ?? "jpeg";
  return `data:image/${format};base64,${picture}`;
}

const isElsewhere = (address: string) =>
  /^https?:/i.test(address) && new URL(address).origin !== location.origin;

/**
 * What the page may show of it. It takes pictures from nowhere but its own server, so that one of another is fetched first:
 * nothing while it is on its way, an empty text when it can't be had.
 */
export function useAddress(picture: string | null | undefined): string | undefined {
  const address = picture ? pictureAddress(picture) : "";
  const isFetched = isElsewhere(address);
  const [fetched, setFetched] = useState<{ address: string; copy: string }>();
  useEffect(() => {
    if (!isFetched) return;
    const stop = new AbortController();
    let copy = "";
    const take = (blob?: Blob) => {
      if (stop.signal.aborted) return;
      copy = blob ? URL.createObjectURL(blob) : "";
      setFetched({ address, copy });
    };
    fetch(address, { signal: stop.signal })
      .then((answer) => (answer.ok ? answer.blob() : undefined))
      .then(take, () => take());
    return () => {
      stop.abort();
      URL.revokeObjectURL(copy);
    };
  }, [address, isFetched]);
  if (!isFetched) return address;
  return fetched?.address === address ? fetched.copy : undefined;
}

/** A photo, wherever it is stored. */
export function Photo({ picture, alt, id }: { picture: string; alt: string; id?: string }) {
  const address = useAddress(picture);
  const [broken, setBroken] = useState<string>();
  if (address === undefined) return <p class="empty">{textOf("bxl.loading")}</p>;
  if (!address || broken === address) return <p class="empty">{textOf("bxl.notLoaded")}</p>;
  return (
    <img class="image" data-id={id} src={address} alt={alt} onError={() => setBroken(address)} />
  );
}
