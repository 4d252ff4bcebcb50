/*
 * Builds if needed, then runs the built host in this same process.
 */
import path from "node:path";
import { pathToFileURL } from "node:url";
import { buildWhenStale, root } from "./build.mjs";

process.env.NODE_ENV ??= "production";
buildWhenStale();
await import(pathToFileURL(path.join(root, "dist", "host", "main.mjs")).href);
