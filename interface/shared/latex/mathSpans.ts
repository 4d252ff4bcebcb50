/** Stretches of a text that Markdown must not touch: formulas, ties and, when asked, comment lines. */

const FORMS = [
  String.raw`\$\$[\s\S]*?\$\$`,
  String.raw`\\\[[\s\S]*?\\\]`,
  String.raw`\\begin\{([A-Za-z]+\*?)\}`,
  // An escaped dollar sign is an amount of money.
  String.raw`(?<!\\)\$[^$\n]+(?:\n[^$\n]+)?\$`,
  String.raw`\\\([\s\S]*?\\\)`,
  String.raw`(?<=[^\s~/])~(?!~)`,
];
const COMMENT = String.raw`^[ \t]*%.*$`;

function findSpans(text: string, withComments: boolean): { start: number; end: number }[] {
  const form = new RegExp((withComments ? [...FORMS, COMMENT] : FORMS).join("|"), "gm");
  const spans: { start: number; end: number }[] = [];
  for (let match = form.exec(text); match; match = form.exec(text)) {
    const start = match.index;
    const end = match[1] === undefined ? form.lastIndex : endOfEnvironment(text, start, match[1]);
    if (end === null) {
      form.lastIndex = start + 1;
      continue;
    }
    spans.push({ start, end });
    form.lastIndex = end;
  }
  return spans;
}

/** Where the environment that begins at `start` ends, its inner ones of the same name counted. */
export function endOfEnvironment(text: string, start: number, name: string): number | null {
  const tag = new RegExp(String.raw`\\(begin|end)\{${name.replace("*", String.raw`\*`)}\}`, "g");
  tag.lastIndex = start;
  let depth = 0;
  for (let match = tag.exec(text); match; match = tag.exec(text)) {
    depth += match[1] === "begin" ? 1 : -1;
    if (depth === 0) return tag.lastIndex;
  }
  return null;
}

/** Prose at even places, formulas and ties at odd ones. Joined, they give the text back. */
export function splitMathSegments(text: string): string[] {
  const segments: string[] = [];
  let from = 0;
  for (const { start, end } of findSpans(text, false)) {
    segments.push(text.slice(from, start), text.slice(start, end));
    from = end;
  }
  return [...segments, text.slice(from)];
}

export interface ProtectedText {
  /** Every span stands as its number between two NUL characters. */
  text: string;
  spans: string[];
}

export function protectMathSpans(source: string): ProtectedText {
  const clean = source.replaceAll("\0", "");
  const spans: string[] = [];
  let text = "";
  let from = 0;
  for (const { start, end } of findSpans(clean, true)) {
    text += `${clean.slice(from, start)}\0${spans.length}\0`;
    spans.push(clean.slice(start, end));
    from = end;
  }
  return { text: text + clean.slice(from), spans };
}

export interface TextPart {
  type: "text" | "span";
  value: string;
}

export function splitProtectedText(text: string, spans: readonly string[]): TextPart[] {
  return text.split(/(\0\d+\0)/).flatMap((piece, index): TextPart[] => {
    if (piece === "") return [];
    const span = index % 2 === 1 ? spans[Number(piece.slice(1, -1))] : undefined;
    return [span === undefined ? { type: "text", value: piece } : { type: "span", value: span }];
  });
}

export function restoreMathSpans(text: string, spans: readonly string[]): string {
  return text.replace(/\0(\d+)\0/g, (marker, index: string) => spans[Number(index)] ?? marker);
}

export type MathSpanKind = "tie" | "display" | "environment" | "inline" | "comment";

export function classifyMathSpan(span: string): MathSpanKind {
  if (span === "~") return "tie";
  if (span.startsWith("$$") || span.startsWith("\\[")) return "display";
  if (span.startsWith("\\begin{")) return "environment";
  return span.startsWith("$") || span.startsWith("\\(") ? "inline" : "comment";
}

const DELIMITERS = [
  ["$$", "$$"],
  ["\\[", "\\]"],
  ["\\(", "\\)"],
] as const;

/** A formula without its delimiters; an environment keeps its own. */
export function unwrapMathSpan(span: string): string {
  const isWrapped = DELIMITERS.some(
    ([open, close]) => span.length >= 4 && span.startsWith(open) && span.endsWith(close),
  );
  if (isWrapped) return span.slice(2, -2).trim();
  if (span.length > 2 && span.startsWith("$") && span.endsWith("$")) return span.slice(1, -1).trim();
  return span.trim();
}
