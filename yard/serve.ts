import { createServer } from "node:http";
import type { AddressInfo, Socket } from "node:net";
import { networkInterfaces } from "node:os";
import { resolve } from "node:path";
import { sendFiles } from "./files.ts";
import { answerHttp } from "./http.ts";
import { openYard, whoCanSignIn } from "./settings.ts";
import { answerSockets } from "./sockets.ts";
import type { Yard } from "./yard.ts";

export interface ServeOptions {
  /** 0 takes any that is free. */
  port: number;
  /** Address to listen on. Left out, nobody but this machine gets in. */
  host?: string;
  /** Folder of the built pages. */
  pages?: string;
  /** How well they are packed, from 1 to 11. */
  quality?: number;
  /** One that goes on from before, else a new one. */
  yard?: Yard;
  /** Prints nothing. */
  isQuiet?: boolean;
}

/** By which addresses other devices find this machine. */
function othersReach(host: string) {
  const all = Object.values(networkInterfaces()).flatMap((addresses = []) => addresses);
  return all
    .filter(({ family, internal }) => family === "IPv4" && !internal)
    .map(({ address }) => address)
    .filter((address) => host === "0.0.0.0" || host === "::" || host === address);
}

/** The built pages and their backend on one port. */
export async function serve({
  port,
  host = "127.0.0.1",
  pages = "dist",
  quality,
  isQuiet,
  yard = openYard(),
}: ServeOptions): Promise<{ url: string; yard: Yard; close(): Promise<void> }> {
  const answer = answerHttp(yard);
  const sendFile = sendFiles(resolve(pages), quality);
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
    server.once("error", fail).listen(port, host, listening);
  });
  const { port: taken } = server.address() as AddressInfo;
  const url = `http://localhost:${taken}`;
  const addresses = [url, ...othersReach(host).map((address) => `http://${address}:${taken}`)];
  if (!isQuiet) console.log(`\nTarvio: ${addresses.join(" or ")}\n\n${whoCanSignIn(yard)}`);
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
