import type { ViteDevServer } from "vite";
import { answerHttp, answerSockets } from "./http.ts";
import { openYard, whoCanSignIn } from "./settings.ts";

export function openIn({ middlewares, httpServer }: ViteDevServer) {
  const yard = openYard();
  middlewares.use(answerHttp(yard));
  httpServer?.on("upgrade", answerSockets(yard));
  console.log(whoCanSignIn(yard));
}
