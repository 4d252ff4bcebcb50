/*
 * Turns ruff's findings into problems an editor can mark, with offsets into the checked text
 * instead of rows and columns. ruffToDiagnostics builds one converter for the text and uses it
 * both for a finding's place and for the edits of its fix. Positions out of range are clamped
 * rather than refused, and a fix whose edits overlap is left out while its problem stays.
 */
import type { RuffFinding, RuffPosition } from "../../../../bridge/python";
import type { TextChange } from "../proposals/changes";

/** A problem in the text, by offsets. */
export interface CodeProblem {
  from: number;
  to: number;
  severity: "error" | "warning";
  message: string;
  source: string;
  fix?: { label: string; changes: TextChange[] };
}

/** Rules whose findings stop a program. */
const ERRORS = new Set("F821 F822 F823 F704 F706 F702 F701 F633 F502 F501".split(" "));
/**
 * Capital letters, then digits, as in F401. A code such as "invalid-syntax" does not match and so
 * counts as a syntax error.
 */
const RULE_CODE = /^[A-Z]+\d+$/;

export function ruffToDiagnostics(text: string, findings: readonly RuffFinding[]): CodeProblem[] {
  const offsetOf = createOffsets(text);
  return findings
    .filter((finding) => finding.location)
    .map((finding): CodeProblem => {
      const { code, message, location, end_location: end } = finding;
      const from = offsetOf(location);
      const isRule = code !== null && RULE_CODE.test(code);
      // A missing end becomes the start, and an end before the start is raised to it, so from <=
      // to holds for the sort and for the editor.
      return {
        from,
        to: Math.max(from, offsetOf(end ?? location)),
        severity: ruffSeverity(code),
        message: message.replace(/^SyntaxError: */, "") || "Problem reported by ruff",
        source: isRule ? `ruff ${code}` : "ruff · syntax",
        fix: fixOf(finding, offsetOf),
      };
    })
    .toSorted((a, b) => a.from - b.from || a.to - b.to);
}

export function ruffSeverity(code: string | null): "error" | "warning" {
  if (!code || !RULE_CODE.test(code)) return "error";
  return ERRORS.has(code) || code.startsWith("E9") || code.startsWith("PLE") ? "error" : "warning";
}

type Offsets = (position: RuffPosition) => number;

function fixOf({ fix }: RuffFinding, offsetOf: Offsets): CodeProblem["fix"] {
  if (fix?.applicability !== "safe") return undefined;
  const changes = fix.edits
    .map(({ location, end_location, content }) => ({
      from: offsetOf(location),
      to: offsetOf(end_location),
      insert: content ?? "",
    }))
    .filter(({ from, to }) => to >= from)
    .toSorted((a, b) => a.from - b.from);
  // Sorted by start, with no end before its start, each change needs comparing only with the one
  // before it. Changes may touch: 0 to 2 and 2 to 4 pass, but 0 to 2 and 1 to 3 drop the whole
  // fix.
  const overlap = changes.some(({ from }, index) => index > 0 && from < changes[index - 1]!.to);
  return changes.length === 0 || overlap ? undefined : { label: fix.message || "Apply fix", changes };
}

/** Ruff counts rows and columns from 1, and columns in code points. */
function createOffsets(text: string): Offsets {
  // The offset where each line starts: "ab\nc" gives [0, 3].
  const starts = [0];
  for (let at = text.indexOf("\n"); at !== -1; at = text.indexOf("\n", at + 1)) starts.push(at + 1);
  return ({ row, column }) => {
    const line = Math.max(1, Math.floor(row ?? 1));
    const start = starts[line - 1];
    if (start === undefined) return text.length;
    // Stops before the line break, so a column that is too large stays on its own line.
    const end = line < starts.length ? starts[line]! - 1 : text.length;
    let at = start;
    // Column 1 takes no step. A code point above 0xffff fills two units of the string, so it moves
    // the offset by 2 for one column.
    for (let steps = Math.max(0, Math.floor(column ?? 1) - 1); steps > 0 && at < end; steps -= 1) {
      at += text.codePointAt(at)! > 0xffff ? 2 : 1;
    }
    return Math.min(at, end);
  };
}
