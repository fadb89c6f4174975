// What a fresh machine lacks: packages, and a browser for the journeys.
import { execFileSync, spawnSync } from "node:child_process";
import { accessSync, constants, existsSync, readFileSync, statSync } from "node:fs";
import { delimiter, join } from "node:path";
import { fileURLToPath } from "node:url";

export const root = fileURLToPath(new URL("..", import.meta.url));

/** From the environment, else from `.env`. */
export function readSettings() {
  const file = join(root, ".env");
  if (existsSync(file)) process.loadEnvFile(file);
  return process.env;
}

/** Installs the packages that the lock file names, unless they are there already. */
export function installPackages() {
  const installed = join(root, "node_modules/.package-lock.json");
  const isCurrent =
    existsSync(installed) &&
    statSync(installed).mtimeMs >= statSync(join(root, "package-lock.json")).mtimeMs;
  if (isCurrent) return;
  console.log("Installing packages …");
  const { status } = spawnSync("npm ci --no-audit --no-fund", {
    cwd: root,
    stdio: "inherit",
    shell: true,
  });
  if (status !== 0) process.exit(1); // it has said why: Node.js may be too old
}

/** The first has no window to draw, and takes half of the processor's time. */
const names = [
  "chromium-headless-shell",
  "chromium",
  "chromium-browser",
  "google-chrome",
  "google-chrome-stable",
];
function onPath() {
  for (const name of names)
    for (const folder of (process.env.PATH ?? "").split(delimiter)) {
      const file = join(folder, name);
      try {
        accessSync(file, constants.X_OK);
        return file;
      } catch {
        // not in this folder
      }
    }
}

/** TARVIO_BROWSER, else a Chromium on the PATH; a Debian machine installs one when it may. */
export function findBrowser() {
  const found = process.env.TARVIO_BROWSER || onPath();
  if (found) return found;
  const isDebian =
    existsSync("/etc/os-release") &&
    /^ID(_LIKE)?=.*debian/m.test(readFileSync("/etc/os-release", "utf8"));
  if (isDebian && process.getuid?.() === 0) {
    console.log("Installing a browser for the journeys …");
    const environment = { ...process.env, DEBIAN_FRONTEND: "noninteractive" };
    const apt = (...words) =>
      execFileSync("apt-get", ["-qq", ...words], {
        env: environment,
        stdio: ["ignore", "ignore", "inherit"],
      });
    apt("update");
    apt("install", "-y", "chromium-headless-shell", "fonts-roboto", "fonts-noto-core");
    const installed = onPath();
    if (installed) return installed;
  }
  throw new Error(
    "The journeys need a browser. Install Chromium, or set TARVIO_BROWSER to the path of one.",
  );
}
