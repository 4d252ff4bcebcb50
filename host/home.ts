import { randomBytes } from "node:crypto";
import { chmodSync, existsSync, mkdirSync, readFileSync } from "node:fs";
import { homedir } from "node:os";
import path from "node:path";
import { writeWhole } from "./files/writeWhole";
import { createLog, type Log } from "./log";

/** The folder in which the host keeps its own records, apart from the user's projects. */
export interface Home {
  folder: string;
  log: Log;
  /** Opens the bridge; travels only in the address that the user opens and in a cookie. */
  secret: string;
  /** Opens files for reading only; it is part of the addresses that pages of a project see. */
  fileKey: string;
  /** The port that was used last: a page's own storage belongs to its address. */
  port: number | null;
  /** A path inside the home folder, whose parent exists. */
  path(...segments: string[]): string;
  rememberPort(port: number): Promise<void>;
}

interface HomeRecord {
  secret: string;
  fileKey: string;
  port: number | null;
}

export function defaultHomeFolder(): string {
  return process.env.QUILLMAR_HOME || path.join(homedir(), ".quillmar");
}

export async function openHome(folder: string): Promise<Home> {
  const root = path.resolve(folder);
  mkdirSync(root, { recursive: true, mode: 0o700 });
  chmodSync(root, 0o700);
  const recordPath = path.join(root, "host.json");
  const record = readRecord(recordPath) ?? { secret: newKey(), fileKey: newKey(), port: null };
  const store = (): Promise<void> =>
    writeWhole(recordPath, JSON.stringify(record, null, 2) + "\n", { mode: 0o600 });
  await store();

  return {
    folder: root,
    log: createLog(path.join(root, "logs")),
    secret: record.secret,
    fileKey: record.fileKey,
    port: record.port,
    path(...segments) {
      const full = path.join(root, ...segments);
      mkdirSync(path.dirname(full), { recursive: true });
      return full;
    },
    async rememberPort(port) {
      record.port = port;
      await store();
    },
  };
}

function newKey(): string {
  return randomBytes(24).toString("base64url");
}

function readRecord(file: string): HomeRecord | null {
  if (!existsSync(file)) return null;
  try {
    const value = JSON.parse(readFileSync(file, "utf8")) as Partial<HomeRecord>;
    if (typeof value.secret !== "string" || typeof value.fileKey !== "string") return null;
    return {
      secret: value.secret,
      fileKey: value.fileKey,
      port: typeof value.port === "number" ? value.port : null,
    };
  } catch {
    return null;
  }
}
