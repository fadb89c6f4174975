import "./older-web-views.ts";
import { startApp } from "#platform/screen/start.ts";
import { phone } from "../shell/phone.ts";
import { fetchEarly } from "./fetch-early.ts";

await startApp(phone);
await fetchEarly(() => import("../shell/work.ts"));
