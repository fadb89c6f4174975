import { startApp } from "../platform/screen/start.ts";
import { phone } from "../shell/phone.ts";

void startApp(phone);
