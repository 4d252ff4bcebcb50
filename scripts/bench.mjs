import { spawnSync } from "node:child_process";
import { buildWhenStale, root } from "./build.mjs";

/** `npm run bench` measures everything; `npm run bench -- canvas` only what has that in its name. */
buildWhenStale();
// The runner looks for a name in whole paths, and the project's own folder may be called the same.
const wanted = process.argv.slice(2).map((name) => `bench/[^/]*${name}`);
const { status } = spawnSync(
  "npx",
  ["--no-install", "playwright", "test", "--config", "bench/playwright.config.ts", ...wanted],
  { cwd: root, stdio: "inherit" },
);
process.exit(status ?? 1);
