import { existsSync, readFileSync } from "node:fs";
import path from "node:path";
import { fileURLToPath } from "node:url";

/** The folder of the application itself, wherever the running file of it was built to. */
export const applicationRoot = findRoot(path.dirname(fileURLToPath(import.meta.url)));

export const applicationVersion = (
  JSON.parse(readFileSync(path.join(applicationRoot, "package.json"), "utf8")) as { version: string }
).version;

function findRoot(from: string): string {
  if (existsSync(path.join(from, "package.json"))) return from;
  const parent = path.dirname(from);
  if (parent === from) throw new Error("The application's folder has no package.json.");
  return findRoot(parent);
}
