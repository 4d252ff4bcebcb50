/*
 * Cuts LaTeX text into pieces and gives each the most readable form it allows. Text that converts
 * to Markdown as a whole stays in one piece; otherwise prose is gathered until a segment comes
 * that Markdown cannot hold, and that segment is classified by itself. Order in the text is kept,
 * since gathered prose is closed before such a segment is added.
 */
import { invertLatexToMarkdown, splitMathSegments } from "../../../shared/latex";
import { captionOf, findEnvironment, findTabular, parseLatexTabular, SIZES, type Tabular } from "./tabular";

/** A stretch of LaTeX in the most readable form that it has. */
export type LatexPiece =
  | { kind: "markdown"; text: string }
  | { kind: "table"; table: Tabular; source: string }
  | { kind: "figure"; what: string; caption?: string; source: string }
  | { kind: "source"; text: string };

const DIAGRAMS = ["tikzpicture", "tikzcd", "circuitikz", "pgfpicture", "feynman", "axis"];

export function splitLatexText(text: string): LatexPiece[] {
  const whole = invertLatexToMarkdown(text);
  if (!whole.format) return [{ kind: "markdown", text: whole.text }];
  const pieces: LatexPiece[] = [];
  let prose = "";
  const endProse = (): void => {
    if (prose.trim() !== "") {
      const inverted = invertLatexToMarkdown(prose);
      // Prose that still does not convert is shown as source, without touching the pieces around
      // it.
      pieces.push(
        inverted.format ? { kind: "source", text: prose.trim() } : { kind: "markdown", text: inverted.text },
      );
    }
    prose = "";
  };
  for (const [index, segment] of splitMathSegments(text).entries()) {
    // The odd segments are the ones set apart by the split. One that converts, such as $x$, joins
    // the prose, so that a sentence is not broken at each formula.
    if (index % 2 === 1 && invertLatexToMarkdown(segment).format) {
      endProse();
      pieces.push(classifyLatexPassage(segment));
    } else prose += segment;
  }
  endProse();
  return pieces;
}

export function classifyLatexPassage(passage: string): LatexPiece {
  const table = parseLatexTabular(passage);
  // A table with anything else beside it is not shown as one, because the rest would be lost from
  // view.
  if (table && isOnlyTable(passage)) return { kind: "table", table, source: passage };
  const diagram = findEnvironment(passage, DIAGRAMS);
  if (diagram) {
    const what = diagram.name === "tikzcd" ? "Diagram (tikz-cd)" : "Diagram (TikZ)";
    return { kind: "figure", what, caption: captionOf(passage), source: passage };
  }
  return { kind: "source", text: passage };
}

function isOnlyTable(passage: string): boolean {
  const tabular = findTabular(passage);
  if (!tabular) return false;
  // Strips comments, wrappers, captions, labels and size commands from around the table. Whatever
  // is left, such as "And prose.", makes the answer false.
  const around = (passage.slice(0, tabular.start) + passage.slice(tabular.end))
    .replace(/(?<!\\)%.*$/gm, "")
    .replace(/\\(?:begin|end)\{(?:center|table\*?|flushleft|flushright)\}(?:\[[^\]]*\])?/g, "")
    .replace(/\\caption\s*(?:\[[^\]]*\])?\s*\{(?:[^{}]|\{[^{}]*\})*\}\s*/g, "")
    .replace(/\\label\{[^{}]*\}/g, "")
    .replace(SIZES, "");
  return around.trim() === "";
}
