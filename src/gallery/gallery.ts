import { mount } from "../platform/screen/mount.tsx";
import { openPage } from "./pages.ts";
import { installSampleApp } from "./sample-app.ts";

installSampleApp();
mount(document.getElementById("app")!);
openPage(location.hash.slice(1));
addEventListener("hashchange", () => openPage(location.hash.slice(1)));
