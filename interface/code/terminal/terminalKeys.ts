import type { IModes } from "@xterm/xterm";

/** What a key means to the terminal's view; everything else goes to the shell. */
export type TerminalKey = "copy" | "paste" | "clear" | null;

/** A program that draws the whole screen, or edits its own line, clears by itself. */
function isLeftToProgram(modes: IModes, buffer: "normal" | "alternate"): boolean {
  return (
    buffer === "alternate" ||
    modes.bracketedPasteMode ||
    modes.sendFocusMode ||
    modes.mouseTrackingMode !== "none"
  );
}

export function terminalKey(
  event: Pick<KeyboardEvent, "type" | "key" | "ctrlKey" | "shiftKey" | "altKey" | "metaKey">,
  modes: IModes,
  buffer: "normal" | "alternate",
): TerminalKey {
  if (event.type !== "keydown" || !event.ctrlKey || event.altKey || event.metaKey) return null;
  const key = event.key.toLowerCase();
  if (event.shiftKey) return key === "c" ? "copy" : key === "v" ? "paste" : null;
  return key === "l" && !isLeftToProgram(modes, buffer) ? "clear" : null;
}
