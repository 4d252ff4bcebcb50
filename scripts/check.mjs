/*
 * Runs the three checks in turn from the project root and stops at the first that fails, with its
 * exit status.
 */
import { spawnSync } from "node:child_process";
import { root } from "./build.mjs";

/** Format, lint and types. */
const CHECKS = [
  ["oxfmt", "--check", "."],
  ["oxlint", "--type-aware", "--deny-warnings"],
  ["tsc", "-p", "."],
];

for (const [program, ...values] of CHECKS) {
  const { status } = spawnSync("npx", ["--no-install", program, ...values], { cwd: root, stdio: "inherit" });
  if (status !== 0) process.exit(status ?? 1);
}
