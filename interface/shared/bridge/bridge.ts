import type { DesktopBridge } from "../../../bridge";

/**
 * The bridge to the host. Every member may be missing, so a call reads
 * `bridge().readFile?.(path)` and its caller says what to do without it.
 */
export function bridge(): DesktopBridge {
  return globalThis.desktopBridge ?? {};
}

/** Whether the real host provides the bridge: local files by path, the desktop's Python, save dialogs. */
export function isDesktop(): boolean {
  return bridge().isDesktop === true;
}

/** What browsers say when a part of the page that is loaded on first use does not arrive. */
const NOT_LOADED = /dynamically imported module|Importing a module script/;

/** The message of whatever was thrown. */
export function messageOf(error: unknown): string {
  const message = error instanceof Error && error.message ? error.message : String(error);
  return NOT_LOADED.test(message) ? "Quillmar's host did not answer. Try again once it is running." : message;
}
