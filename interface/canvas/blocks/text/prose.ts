import { classifyMathSpan } from "../../../shared/latex";

/** Changes to a text whose formulas are protected, before it is read as Markdown. */

const SECTION_COMMAND =
  /^[ \t]*\\(?:part|chapter|section|subsection|subsubsection)\*?\{([^{}\n]*)\}[ \t]*$/gm;

export function sectionCommandsToHeadings(text: string): string {
  return text.replace(SECTION_COMMAND, "### $1");
}

const STRUCTURAL = /^\s*(?:#{1,6} |[-*+] |\d+[.)] |>|\||```|~~~)/;

/** Joins the lines of a paragraph that was broken only to fit an editor's width. */
export function joinSoftBreaks(text: string, spans: readonly string[]): string {
  const lines = text.split("\n");
  const standsAlone = (line: string): boolean => {
    const index = /^\s*\0(\d+)\0\s*$/.exec(line)?.[1];
    if (index === undefined) return STRUCTURAL.test(line);
    const kind = classifyMathSpan(spans[Number(index)] ?? "");
    return kind !== "inline" && kind !== "tie";
  };
  let result = lines[0] ?? "";
  for (const [index, line] of lines.entries()) {
    const previous = lines[index - 1];
    if (previous === undefined) continue;
    const isJoined =
      previous.trim() !== "" &&
      line.trim() !== "" &&
      !/(?:\\\\|\s\s)$/.test(previous) &&
      !standsAlone(previous) &&
      !standsAlone(line);
    result += isJoined ? ` ${line.trimStart()}` : `\n${line}`;
  }
  return result;
}

const REFERENCE =
  /\\(eqref|ref|[cC]ref|autoref|cite|citep|citet|citealp|citeauthor|citeyear)\*?\s*(?:\[[^\]]*\]\s*)*\{([^{}]*)\}/g;

export interface ReferencePart {
  /** The text between references, or a reference's label. */
  text: string;
  /** The whole command; absent for plain text. */
  command?: string;
}

/** Parts a text at its references and citations. */
export function splitReferences(text: string): ReferencePart[] {
  const parts: ReferencePart[] = [];
  let from = 0;
  for (const match of text.matchAll(REFERENCE)) {
    if (match.index > from) parts.push({ text: text.slice(from, match.index) });
    const [command, name = "", keys = ""] = match;
    const label = keys
      .split(",")
      .map((key) => key.trim())
      .filter(Boolean)
      .join(", ");
    parts.push({
      text: name === "eqref" ? `(${label})` : name.startsWith("cite") ? `[${label}]` : label,
      command,
    });
    from = match.index + command.length;
  }
  if (from < text.length) parts.push({ text: text.slice(from) });
  return parts;
}
