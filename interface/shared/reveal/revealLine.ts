import { pathKey } from "../../../bridge/rules/paths";

/** Asks an editor to show a line, whether it is open already or about to open. */

const HONOURED_FOR = 15_000;
const EVENT = "editor:reveal-line";

interface RevealRequest {
  path: string;
  line: number;
  lineEnd?: number;
}

const pendingReveals = new Map<string, { line: number; lineEnd?: number; at: number }>();

/** `line` counts from 1. Open the file first, then call this. */
export function requestRevealLine(path: string, line: number, lineEnd?: number): void {
  if (!path || !Number.isFinite(line) || line < 1) return;
  pendingReveals.set(pathKey(path), { line, lineEnd, at: Date.now() });
  window.dispatchEvent(new CustomEvent<RevealRequest>(EVENT, { detail: { path, line, lineEnd } }));
}

/** What was asked for a file while its editor was not open; each request is answered once. */
export function takePendingReveal(path: string): { line: number; lineEnd?: number } | null {
  const key = pathKey(path);
  const request = pendingReveals.get(key);
  pendingReveals.delete(key);
  if (!request || Date.now() - request.at > HONOURED_FOR) return null;
  return { line: request.line, lineEnd: request.lineEnd };
}

export function onRevealLine(path: string, callback: (line: number, lineEnd?: number) => void): () => void {
  const listen = (event: Event): void => {
    const detail = (event as CustomEvent<Partial<RevealRequest> | undefined>).detail;
    if (!path || !detail?.path || !detail.line || pathKey(detail.path) !== pathKey(path)) return;
    pendingReveals.delete(pathKey(path));
    callback(detail.line, detail.lineEnd);
  };
  window.addEventListener(EVENT, listen);
  return () => window.removeEventListener(EVENT, listen);
}
