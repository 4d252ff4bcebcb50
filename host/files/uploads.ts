import { createWriteStream } from "node:fs";
import { mkdir, readdir, rm, stat } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import path from "node:path";
import { pipeline } from "node:stream/promises";
import type { Home } from "../home";
import { safeFileName } from "../../bridge/rules/fileNames";

const KEPT_FOR = 90 * 24 * 3600 * 1000;

/** Keeps a copy of a file that was dropped on the page: a browser does not tell where it came from. */
export async function storeUpload(
  home: Home,
  name: string,
  body: IncomingMessage,
): Promise<{ path: string }> {
  const folder = home.path(
    "uploads",
    `${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 8)}`,
    "x",
  );
  const file = path.join(path.dirname(folder), safeFileName(name, "file"));
  try {
    await pipeline(body, createWriteStream(file, { flags: "wx" }));
  } catch (error) {
    await rm(path.dirname(file), { recursive: true, force: true });
    throw error;
  }
  return { path: file };
}

/** Old copies go when the host starts; conversations that name them say that the file is gone. */
export async function sweepUploads(home: Home, now = Date.now()): Promise<void> {
  const root = path.dirname(home.path("uploads", "x"));
  await mkdir(root, { recursive: true });
  for (const name of await readdir(root)) {
    const folder = path.join(root, name);
    const about = await stat(folder).catch(() => null);
    if (about && now - about.mtimeMs > KEPT_FOR) await rm(folder, { recursive: true, force: true });
  }
}
