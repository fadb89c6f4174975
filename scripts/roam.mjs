// A user without sense walks through the whole house: WALKS of 100 steps on each processor, each with its own seed. SEED
// plays one of them again and tells all that happened on it.
import { spawn } from "node:child_process";
import { availableParallelism } from "node:os";
import { installPackages, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
const { SEED, WALKS = 1250, STEPS = 100, FROM = Date.now() % 1e9 } = process.env;
const side = SEED ? 1 : availableParallelism();
const walks = Array.from({ length: side }, (_, index) => {
  const first = Number(FROM) + index * Number(WALKS);
  const seeds = { FROM: String(first), WALKS: String(WALKS), STEPS: String(STEPS) };
  const words = [
    "--no-install",
    "vitest",
    "run",
    "--project",
    "scenarios",
    "src/random-user.test.ts",
  ];
  const walk = spawn("npx", [...words, "--silent=passed-only"], {
    env: { ...process.env, ...seeds },
    stdio: "inherit",
  });
  return new Promise((done) => walk.on("exit", done));
});
const ends = await Promise.all(walks);
if (!SEED) console.log(`${side * Number(WALKS) * Number(STEPS)} steps, seeds from ${FROM} on`);
process.exit(ends.some(Boolean) ? 1 : 0);
