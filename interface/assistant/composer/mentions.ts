import { formatMention } from "../../shared/chat/mention";

/** Files that a message points to, written "@path" or "@"path with blanks"". */

const MENTION = /(?<=^|\s)@(?:"[^"\n]+"|[^\s@"]+)/g;
const TYPED = /(?:^|\s)@([^\s@"]*)$/;

export interface TextPiece {
  kind: "text" | "mention";
  text: string;
}

export function splitMentions(text: string): TextPiece[] {
  const pieces: TextPiece[] = [];
  let from = 0;
  const add = (kind: TextPiece["kind"], to: number): void => {
    if (to > from) pieces.push({ kind, text: text.slice(from, to) });
    from = to;
  };
  for (const match of text.matchAll(MENTION)) {
    add("text", match.index);
    add("mention", match.index + match[0].length);
  }
  add("text", text.length);
  return pieces;
}

/** The mention that is being typed: where its "@" stands, and what follows it up to the caret. */
export interface TypedMention {
  start: number;
  query: string;
}

export function mentionAtCaret(text: string, caret: number): TypedMention | null {
  const query = TYPED.exec(text.slice(0, caret))?.[1];
  return query === undefined ? null : { start: caret - query.length - 1, query };
}

export function insertMention(
  text: string,
  start: number,
  caret: number,
  path: string,
): { text: string; caret: number } {
  const before = `${text.slice(0, start)}${formatMention(path)} `;
  return { text: before + text.slice(caret).replace(/^ /, ""), caret: before.length };
}
