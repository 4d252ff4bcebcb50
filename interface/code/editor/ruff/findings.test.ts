/*
 * Pins how ruff's rows and columns become offsets, severities and fixes, using one two-line text
 * that holds a character of two UTF-16 units. The helpers build positions and findings, which the
 * cases pass through ruffToDiagnostics or ruffSeverity.
 */
import { expect, test } from "vitest";
import type { RuffFinding, RuffPosition } from "../../../../bridge/python";
import { ruffSeverity, ruffToDiagnostics } from "./findings";

/**
 * The emoji takes offsets 5 and 6, so b is in column 10 and also at offset 10, not 9. The line
 * break is at 11, "last" starts at 12 and the text ends at 16.
 */
const TEXT = 'a = "😀"; b\nlast';
const at = (row: number, column: number): RuffPosition => ({ row, column });
const finding = (start: RuffPosition, end: RuffPosition, more: Partial<RuffFinding> = {}): RuffFinding => ({
  code: "F401",
  message: "found",
  location: start,
  end_location: end,
  ...more,
});

test.each([
  ["behind a character of two units", at(1, 10), at(1, 11), [10, 11]],
  ["beyond the end of a line", at(1, 50), at(1, 60), [11, 11]],
  ["beyond the end of the text", at(9, 1), at(9, 2), [16, 16]],
  ["with an end before its start", at(2, 3), at(1, 1), [14, 14]],
])("a finding %s has its place", (_name, start, end, [from, to]) => {
  expect(ruffToDiagnostics(TEXT, [finding(start, end)])).toMatchObject([{ from, to }]);
});

test.each([
  ["safe", [at(1, 1), at(1, 5)], true],
  ["unsafe", [at(1, 1)], false],
  ["safe", [], false],
  ["safe", [at(1, 1), at(1, 2)], false],
])("a %s fix with edits at %j is offered: %j", (applicability, starts, isOffered) => {
  // Each edit is two columns wide. Starts 1 and 5 give offsets 0 to 2 and 4 to 7, which stay
  // apart; starts 1 and 2 give 0 to 2 and 1 to 3, which overlap.
  const edits = starts.map((location) => ({
    location,
    end_location: at(1, location.column + 2),
    content: "",
  }));
  const [problem] = ruffToDiagnostics(TEXT, [finding(at(1, 1), at(1, 2), { fix: { applicability, edits } })]);
  expect(problem?.fix !== undefined).toBe(isOffered);
});

test("rules that stop a program are errors, and so is what has no rule", () => {
  const codes = ["E501", "F401", "E902", "PLE0101", "F821", "invalid-syntax", null];
  expect(codes.map(ruffSeverity)).toEqual([
    "warning",
    "warning",
    "error",
    "error",
    "error",
    "error",
    "error",
  ]);
  // Nothing is left of this message once its prefix is cut off, so the fallback wording appears.
  const [problem] = ruffToDiagnostics(TEXT, [
    finding(at(1, 1), at(1, 2), { code: null, message: "SyntaxError: " }),
  ]);
  expect(problem).toMatchObject({ source: "ruff · syntax", message: "Problem reported by ruff" });
});
