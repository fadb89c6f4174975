import { createServer } from "node:http";
import type { AddressInfo, Socket } from "node:net";
import { resolve } from "node:path";
import { sendFiles } from "./files.ts";
import { answerHttp, answerSockets } from "./http.ts";
import { openYard, whoCanSignIn } from "./settings.ts";
import type { Yard } from "./yard.ts";

export interface ServeOptions {
  /** 0 takes any that is free. */
  port: number;
  /** Folder of the built pages. */
  pages?: string;
  /** One that goes on from before, else a new one. */
  yard?: Yard;
  /** Prints nothing. */
  isQuiet?: boolean;
}

/** The built pages and their backend on one port. */
export async function serve({
  port,
  pages = "dist",
  isQuiet,
  yard = openYard(),
}: ServeOptions): Promise<{ url: string; yard: Yard; close(): Promise<void> }> {
  const answer = answerHttp(yard);
  const sendFile = sendFiles(resolve(pages));
  const server = createServer((request, response) => {
    answer(request, response, () => sendFile(request, response));
  });
  const takesSocket = answerSockets(yard);
  server.on("upgrade", (request, socket, head) => {
    if (!takesSocket(request, socket, head)) socket.destroy();
  });
  const connections = new Set<Socket>();
  server.on("connection", (socket) => {
    connections.add(socket);
    socket.on("close", () => connections.delete(socket));
  });
  await new Promise<void>((listening, fail) => {
    server.once("error", fail).listen(port, listening);
  });
  const url = `http://localhost:${(server.address() as AddressInfo).port}`;
  if (!isQuiet) console.log(`\nTarvio: ${url}\n\n${whoCanSignIn(yard)}`);
  return {
    url,
    yard,
    close: () =>
      new Promise((closed) => {
        server.close(() => closed());
        for (const socket of connections) socket.destroy();
      }),
  };
}
