/*
 * Makes sure of the system packages, then runs the checks, the unit tests, a build and the
 * journeys; a failing step ends the run.
 */
import { spawnSync } from "node:child_process";
import { build, root } from "./build.mjs";
import { provideSystemPackages } from "./system.mjs";

/** Everything that must hold, the quickest answers first. */
provideSystemPackages();
step("Lint and types", "node", ["scripts/check.mjs"]);
step("Unit tests", "npx", ["--no-install", "vitest", "run"]);
console.log(`\n— Build\nBuilt in ${await build()} ms.`);
step("Journeys", "npx", ["--no-install", "playwright", "test"]);

function step(name, program, values) {
  console.log(`\n— ${name}`);
  const { status } = spawnSync(program, values, { cwd: root, stdio: "inherit" });
  // A program ended by a signal has a null status, which becomes 1 here.
  if (status !== 0) process.exit(status ?? 1);
}
