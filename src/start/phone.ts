import "./older-web-views.ts";
import "./loading.css";
import { startApp } from "#platform/screen/start.ts";
import { phone } from "../phone/phone.ts";
import { fetchEarly } from "./fetch-early.ts";
import { keepFiles } from "./keep-files.ts";

await startApp(phone);
await fetchEarly(() => import("../phone/work.ts"));
keepFiles();
