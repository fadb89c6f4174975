import type { Post } from "../backend/channel.ts";

/** `fetch` does not tell how far a text has come, and one with photos takes minutes on a weak line. */
export const post: Post = (address, { headers, body, signal, onMove }) =>
  new Promise((answer, fail) => {
    const request = new XMLHttpRequest();
    request.open("POST", address);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.upload.onprogress = request.onprogress = onMove;
    request.onload = () =>
      answer({ status: request.status, text: async () => request.responseText });
    request.onerror = request.onabort = fail;
    signal.addEventListener("abort", () => request.abort());
    request.send(body);
  });
