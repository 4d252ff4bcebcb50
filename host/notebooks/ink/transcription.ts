/*
 * Words the request for a transcription and takes the reply apart into text, blocks and
 * directives. The two halves depend on each other: ILLEGIBLE, `%%NOTE` and the dollar signs that
 * the instructions ask for are the marks that the parser looks for, so a change to one needs a
 * change to the other. A reply first loses its code fence; math mode then ends early, while the
 * other modes lift out the notes and split what is left.
 */
import type { RecognizedBlock, RecognizedInk } from "../../../bridge/notebooks";

/** How a model is asked to read handwriting, and how its reply becomes blocks. */

const COMMON =
  "You transcribe pictures of a researcher's handwritten notes exactly as they are written. " +
  "Keep every symbol, index and sign; correct nothing, add nothing and explain nothing. " +
  "If nothing in the picture can be read, reply with the single word ILLEGIBLE. ";

export const markdownInstruction =
  COMMON +
  "Reply with Markdown only. Write mathematics in LaTeX: $…$ within a line, and $$…$$ on lines of its own for a " +
  "formula that stands alone. Write headings with # or ##, lists with - and tables as Markdown tables. " +
  "Red handwriting that asks for something to be done with the text is not part of it: put each such request on a " +
  "line of its own that begins with %%NOTE.";

export const formulaInstruction =
  COMMON +
  "Reply with the LaTeX of the one formula in the picture only, without dollar signs or other delimiters.";

type Transcription = Omit<RecognizedInk, "engine">;

/** Null when the model could read nothing. */
export function readTranscription(reply: string, mode: "math" | "markdown" | "auto"): Transcription | null {
  const text = withoutFence(reply.trim());
  // Lets marks stand around the word, as in `**Illegible.**`, but a longer sentence that contains
  // it counts as a transcription.
  if (text === "" || /^\W*illegible\W*$/i.test(text)) return null;
  if (mode === "math") {
    const latex = withoutDelimiters(text);
    return { latex, text: latex, isMixed: false };
  }
  const lines = text.split("\n");
  // `%%NOTE: make a table` gives `make a table`. A bare `%%NOTE` gives no directive, though its
  // line is still dropped below.
  const directives = lines.flatMap((line) => {
    const note = /^\s*%%NOTE:?\s*(.+)$/.exec(line)?.[1]?.trim();
    return note ? [{ text: note }] : [];
  });
  const markdown = lines
    .filter((line) => !/^\s*%%NOTE/.test(line))
    .join("\n")
    .trim();
  const semanticBlocks = splitBlocks(markdown);
  // Notes alone are a result, even when no other text is left.
  if (semanticBlocks.length === 0 && directives.length === 0) return null;
  const [only] = semanticBlocks;
  // In auto mode a lone `$$x^2$$` is answered as `x^2`, as in math mode; markdown mode keeps the
  // dollar signs.
  if (mode === "auto" && semanticBlocks.length === 1 && only?.type === "equation" && only.latex) {
    return { latex: only.latex, text: only.latex, isMixed: false, directives };
  }
  return { latex: markdown, text: markdown, isMixed: true, semanticBlocks, directives };
}

/**
 * Strips a fence only when it encloses the whole reply.
 */
function withoutFence(text: string): string {
  return /^```\w*\n([\s\S]*?)\n?```$/.exec(text)?.[1]?.trim() ?? text;
}

/**
 * The double dollar is tried before the single one, or `$$x$$` would come out as `$x`.
 */
function withoutDelimiters(text: string): string {
  const [, inner] = /^(?:\$\$|\\\[|\$|\\\()([\s\S]*?)(?:\$\$|\\\]|\$|\\\))$/.exec(text) ?? [];
  return (inner ?? text).trim();
}

/** Headings and formulas that stand alone, and the text between them. */
function splitBlocks(markdown: string): RecognizedBlock[] {
  const pieces = markdown.split(/^\s*(?:\$\$([\s\S]+?)\$\$|\\\[([\s\S]+?)\\\])\s*$/m);
  return pieces.flatMap((piece, index): RecognizedBlock[] => {
    // Each formula comes as two groups, of which one is empty.
    if (piece === undefined || piece.trim() === "") return [];
    // `split` puts both groups between the texts, so the list runs text, `$$` formula, `\[`
    // formula, text, and places 0, 3, 6 hold text.
    return index % 3 === 0 ? splitHeadings(piece) : [{ type: "equation", latex: piece.trim() }];
  });
}

function splitHeadings(text: string): RecognizedBlock[] {
  // The group in the pattern keeps the heading lines in the list: `## Method` becomes a heading of
  // level 2.
  return text.split(/^(#{1,6} .+)$/m).flatMap((piece): RecognizedBlock[] => {
    const [, marks, title] = /^(#{1,6}) (.+)$/.exec(piece.trim()) ?? [];
    if (marks && title) return [{ type: "heading", text: title.trim(), level: marks.length }];
    return piece.trim() === "" ? [] : [{ type: "text", text: piece.trim() }];
  });
}
