import "./older-web-views.ts";
import "./loading.css";
import { phone } from "../phone/phone.ts";
import { run } from "./run.ts";

void run(phone, () => import("../phone/work.ts"));
