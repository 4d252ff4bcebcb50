import { FitAddon } from "@xterm/addon-fit";
import { Unicode11Addon } from "@xterm/addon-unicode11";
import { WebLinksAddon } from "@xterm/addon-web-links";
import { WebglAddon } from "@xterm/addon-webgl";
import { Terminal } from "@xterm/xterm";
import "@xterm/xterm/css/xterm.css";
import { bridge } from "../../shared/bridge/bridge";
import { copyText } from "../../shared/clipboard/clipboard";
import { editorFontStack, terminalTheme } from "../../shared/editor";
import { terminalKey } from "./terminalKeys";

export interface TerminalView {
  terminal: Terminal;
  /** Takes the size of its place; a place that is not shown changes nothing. */
  fit(): void;
}

/** A terminal's screen in an element. */
export function openTerminalView(place: HTMLElement): TerminalView {
  const terminal = new Terminal({
    theme: terminalTheme,
    fontFamily: editorFontStack,
    fontSize: 12,
    lineHeight: 1.35,
    cursorBlink: true,
    scrollback: 5000,
    allowProposedApi: true,
    linkHandler: { activate: openLink },
  });
  const fitting = new FitAddon();
  terminal.loadAddon(fitting);
  terminal.loadAddon(new Unicode11Addon());
  // Shells count a character's columns in the same way, so a long line is edited where it is shown.
  terminal.unicode.activeVersion = "11";
  terminal.loadAddon(new WebLinksAddon(openLink));
  terminal.attachCustomKeyEventHandler((event) => handleKey(terminal, event));
  terminal.open(place);
  if (hasGraphicsCard()) drawWithGraphicsCard(terminal);
  return {
    terminal,
    fit() {
      if (place.offsetWidth > 0 && place.offsetHeight > 0) fitting.fit();
    },
  };
}

/** With Ctrl or Cmd, so that a click that selects text opens nothing. */
function openLink(event: MouseEvent, address: string): void {
  if ((event.ctrlKey || event.metaKey) && /^https?:/i.test(address)) void bridge().openExternal?.(address);
}

/** Where a program stands in for the card, drawing with it costs five times what elements cost. */
function hasGraphicsCard(): boolean {
  const context = document.createElement("canvas").getContext("webgl2");
  const about = context?.getExtension("WEBGL_debug_renderer_info");
  const name = about ? String(context?.getParameter(about.UNMASKED_RENDERER_WEBGL)) : "";
  context?.getExtension("WEBGL_lose_context")?.loseContext();
  return name !== "" && !/swiftshader|llvmpipe|software|basic render/i.test(name);
}

function drawWithGraphicsCard(terminal: Terminal): void {
  try {
    const drawing = new WebglAddon();
    drawing.onContextLoss(() => drawing.dispose());
    terminal.loadAddon(drawing);
  } catch {
    // The view goes on drawing with elements.
  }
}

/** Answers whether the terminal handles the key. */
function handleKey(terminal: Terminal, event: KeyboardEvent): boolean {
  const key = terminalKey(event, terminal.modes, terminal.buffer.active.type);
  if (key === null) return true;
  // The browser's own paste goes on: it needs no leave to read the clipboard.
  if (key === "paste") return false;
  event.preventDefault();
  if (key === "clear") terminal.clear();
  else if (terminal.hasSelection()) void copyText(terminal.getSelection());
  return false;
}
