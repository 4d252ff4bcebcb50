import { appendFileSync, mkdirSync, renameSync, rmSync, statSync } from "node:fs";
import path from "node:path";

const LARGEST = 1_000_000;
const KEPT = 3;

/**
 * The application's log file. It names what happened, never what a document, a chat or a key says:
 * callers pass messages of their own making.
 */
export interface Log {
  folder: string;
  file: string;
  write(tag: string, message: string): void;
}

export function createLog(folder: string): Log {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const file = path.join(folder, "main.log");
  return {
    folder,
    file,
    write(tag, message) {
      const line = `${new Date().toISOString()} [${tag}] ${redactKeys(message)}\n`;
      try {
        rotateWhenLarge(file);
        appendFileSync(file, line, { mode: 0o600 });
      } catch {
        // A full disk must not stop the work that is being logged.
      }
    },
  };
}

function rotateWhenLarge(file: string): void {
  const size = statSync(file, { throwIfNoEntry: false })?.size ?? 0;
  if (size < LARGEST) return;
  rmSync(`${file}.${KEPT}`, { force: true });
  for (let number = KEPT - 1; number >= 0; number -= 1) {
    const older = number === 0 ? file : `${file}.${number}`;
    if (statSync(older, { throwIfNoEntry: false })) renameSync(older, `${file}.${number + 1}`);
  }
}

/** Error texts of libraries may quote an address or a header; what looks like a credential goes. */
export function redactKeys(text: string): string {
  return text
    .replace(
      /\b(key|token|secret|password|authorization|api[-_]?key)(["']?\s*[=:]\s*["']?)(bearer\s+)?[^\s"'&,;]+/gi,
      "$1$2…",
    )
    .replace(/\bbearer\s+[\w.~+/-]{8,}=*/gi, "Bearer …")
    .replace(/\b(sk|pk|gsk|xai|AIza|ghp|hf)[-_]?[A-Za-z0-9_-]{16,}/g, "…");
}
