/** What an `img` takes: the backend sends bare image codes, too. */
export function pictureAddress(picture: string): string {
  if (/^(data:|https?:|blob:|\.{1,2}\/|[\w./-]+\.(png|jpe?g|svg|gif|webp)$)/i.test(picture))
    return picture;
  // The code of each format begins with its first bytes.
  const format = { i: "png", R: "gif", P: "svg+xml", U: "webp" }[picture[0] ?? ""] ?? "jpeg";
  return `data:image/${format};base64,${picture}`;
}
