/** Long pastes travel inside a message's text as numbered blocks, which are shown as chips. */

const LONG_PASTE_CHARS = 1200;
const LONG_PASTE_LINES = 15;

export function isLongPaste(text: string): boolean {
  return text.length >= LONG_PASTE_CHARS || text.split("\n").length >= LONG_PASTE_LINES;
}

/** What is typed, and the pastes beside it, as one text. Empty when there is nothing to send. */
export function composeMessageText(input: string, pastes: readonly string[]): string {
  const blocks = pastes.map((text, index) => `<pasted_text n="${index + 1}">\n${text}\n</pasted_text>`);
  return [input.trim(), ...blocks].filter((part) => part !== "").join("\n\n");
}

export type MessagePiece = { kind: "text" | "paste"; text: string };

export function splitPastedBlocks(message: string): MessagePiece[] {
  const pieces: MessagePiece[] = [];
  let from = 0;
  const addText = (to: number): void => {
    if (to > from) pieces.push({ kind: "text", text: message.slice(from, to) });
  };
  for (const match of message.matchAll(/<pasted_text n="\d+">\n([\s\S]*?)\n<\/pasted_text>/g)) {
    addText(match.index);
    pieces.push({ kind: "paste", text: match[1] ?? "" });
    from = match.index + match[0].length;
  }
  addText(message.length);
  return pieces;
}

/** How much a paste is, for its dialog. */
export function pastedSizeLabel(text: string): string {
  const size = new TextEncoder().encode(text).length / 1024;
  const lines = text.split("\n").length;
  return `${size < 10 ? size.toFixed(2) : Math.round(size)} KB · ${lines} line${lines === 1 ? "" : "s"}`;
}
