/*
 * Bundles the interface with Vite and the host with esbuild into dist, then writes a stamp file
 * whose change time tells later runs whether a source is newer. Other scripts import the functions
 * and the root path from here. Run directly, it builds at once, which is how buildWhenStale uses
 * it in a child process.
 */
import { spawnSync } from "node:child_process";
import { mkdirSync, readdirSync, rmSync, statSync, writeFileSync } from "node:fs";
import path from "node:path";
import { fileURLToPath } from "node:url";

export const root = path.dirname(path.dirname(fileURLToPath(import.meta.url)));
const stamp = path.join(root, "dist", "built");

/** Everything that the built files are made from. */
const SOURCES = ["interface", "bridge", "host", "vite.config.ts", "package-lock.json", "scripts/build.mjs"];

export async function build() {
  const started = Date.now();
  // Loaded here and not at the top, so that scripts that only want root or find the build fresh
  // don't load the bundlers.
  const { build: bundle } = await import("esbuild");
  const { build: buildInterface } = await import("vite");
  // With the stamp gone first, a build that fails halfway still counts as stale next time.
  rmSync(stamp, { force: true });
  await Promise.all([
    buildInterface({
      root: path.join(root, "interface"),
      configFile: path.join(root, "vite.config.ts"),
      logLevel: "warn",
    }),
    bundle({
      entryPoints: [path.join(root, "host", "main.ts")],
      outfile: path.join(root, "dist", "host", "main.mjs"),
      bundle: true,
      platform: "node",
      target: "node20",
      format: "esm",
      packages: "external",
      sourcemap: true,
      logLevel: "warning",
    }),
  ]);
  mkdirSync(path.dirname(stamp), { recursive: true });
  writeFileSync(stamp, new Date(started).toISOString());
  return Date.now() - started;
}

/** Builds when something has changed since the last time. */
export function buildWhenStale() {
  // Without a stamp this is 0, no source is older than that, and the build runs.
  const built = statSync(stamp, { throwIfNoEntry: false })?.mtimeMs ?? 0;
  if (SOURCES.every((source) => newest(path.join(root, source)) < built)) return;
  console.log("Building the workspace …");
  // In a process of its own: what the bundler takes of the memory would stay with the host.
  const program = fileURLToPath(import.meta.url);
  const { status } = spawnSync(process.execPath, [program], { stdio: ["ignore", "ignore", "inherit"] });
  if (status !== 0) process.exit(status ?? 1);
}

/**
 * Gives the latest change time in a file or a whole tree. A folder's own time counts too, since
 * deleting a file in it changes no other file's.
 */
function newest(file) {
  const about = statSync(file, { throwIfNoEntry: false });
  if (!about) return 0;
  if (!about.isDirectory()) return about.mtimeMs;
  return Math.max(about.mtimeMs, ...readdirSync(file).map((name) => newest(path.join(file, name))));
}

if (process.argv[1] === fileURLToPath(import.meta.url)) console.log(`Built in ${await build()} ms.`);
