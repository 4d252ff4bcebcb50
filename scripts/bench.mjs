import { spawnSync } from "node:child_process";
import { buildWhenStale, root } from "./build.mjs";

/** `npm run bench` measures everything; `npm run bench -- canvas` only what has that in its name. */
await buildWhenStale();
const { status } = spawnSync(
  "npx",
  ["--no-install", "playwright", "test", "--config", "bench/playwright.config.ts", ...process.argv.slice(2)],
  { cwd: root, stdio: "inherit" },
);
process.exit(status ?? 1);
