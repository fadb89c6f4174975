import { mount } from "#platform/screen/mount.ts";
import { galleryMenu, openPage } from "./pages.ts";
import { installSampleApp } from "./sample-app.ts";
import { showSwitches } from "./switches.ts";

const root = document.getElementById("app")!;
/** A page as the device would show it; without its name the switches around it. */
const page = () => location.hash.slice(1);

if (page()) {
  const { dir, theme } = Object.fromEntries(new URLSearchParams(location.search));
  if (dir) document.documentElement.dir = dir;
  if (theme) document.documentElement.dataset["theme"] = theme;
  installSampleApp(galleryMenu);
  mount(root);
  openPage(page());
  addEventListener("hashchange", () => openPage(page()));
} else showSwitches(root);
