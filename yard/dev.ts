import type { ViteDevServer } from "vite";
import { answerHttp } from "./http.ts";
import { openYard, whoCanSignIn } from "./settings.ts";
import { answerSockets } from "./sockets.ts";

export function openIn({ middlewares, httpServer }: ViteDevServer) {
  const yard = openYard();
  middlewares.use(answerHttp(yard));
  httpServer?.on("upgrade", answerSockets(yard));
  console.log(whoCanSignIn(yard));
}
