/*
 * Runs the steps a formula goes through before it is shown: mending the model's text, rewriting
 * display environments, reading provenance tags and typesetting. The first three are checked as
 * plain string functions with tables of input and expected output. The last uses the real
 * typesetter, which has to be loaded before any markup can come back.
 */
import { describe, expect, it } from "vitest";
import { normalizeDisplayMath } from "./displayMath";
import { provenanceCite, stripProvenanceTags } from "./provenanceTags";
import { repairMath } from "./repairMath";
import { loadTypesetter, typesetCached } from "./typeset";

// A null expectation means the text comes back unchanged. "proportions" is long enough to count as
// prose, but with no formula beside it there is nothing to separate. In "E = 2 by conservation"
// the short "by" still passes for mathematics and stays inside the dollars.
describe("repairMath", () => {
  it.each([
    ["$$\\begin{align} a &= b \\end{align}$$", "\\begin{align} a &= b \\end{align}"],
    [
      "\\begin{cases} $x$ & \\text{for $x>0$} \\end{cases}",
      "\\begin{cases} x & \\text{for $x>0$} \\end{cases}",
    ],
    ["$$\\begin{pmatrix}a\\end{pmatrix}\\begin{pmatrix}b\\end{pmatrix}$$", null],
    ["$\\text{where \\mathbf{x} is the displacement} = y$", null],
    ["$proportions$", null],
    ["$$E = 2 by conservation$$", "$E = 2 by$ conservation"],
    ["$distribution = 3$", "distribution $= 3$"],
  ])("%s", (text, expected) => {
    expect(repairMath(text)).toBe(expected ?? text);
  });
});

describe("normalizeDisplayMath", () => {
  it.each([
    ["\\begin{equation}\\label{eq:a} x = 1 \\nonumber\\end{equation}", "x = 1"],
    ["\\begin{align} a &= b \\end{align}", "\\begin{aligned} a &= b \\end{aligned}"],
    ["\\begin{gather} a \\\\ b \\end{gather}", "\\begin{gathered} a \\\\ b \\end{gathered}"],
    ["\\begin{alignat}{2} a &= b \\end{alignat}", "\\begin{alignedat}{2} a &= b \\end{alignedat}"],
    [
      "\\begin{numcases}{f =} 1 & if $x$ \\\\[2pt] 0 \\end{numcases}",
      "f = \\begin{cases} 1 &\\text{if $x$} \\\\  0 \\end{cases}",
    ],
    ["$$\\begin{matrix} a & b \\end{matrix}$$", "\\begin{matrix} a & b \\end{matrix}"],
  ])("%s", (tex, expected) => {
    // In the numcases row the spacing after the row break is gone, and the double blank comes from
    // the separator plus the cell's own leading blank.
    expect(normalizeDisplayMath(tex)).toBe(expected);
  });
});

// The last row passes the quick keyword check, yet neither "step" without a number nor a bare 7 is
// a provenance tag.
describe("provenance tags", () => {
  it.each([
    ["x = 1 \\tag{step 3}", "x = 1", "step 3"],
    ["x = 1 \\quad (\\text{premise})", "x = 1", "premise"],
    ["x = 1 \\qquad \\left( \\text{T1.2, step 4b} \\right)", "x = 1", "T1.2, step 4b"],
    ["v_{\\text{step}} = 1 \\tag{7}", "v_{\\text{step}} = 1 \\tag{7}", null],
  ])("%s", (tex, rest, cite) => {
    expect(stripProvenanceTags(tex)).toBe(rest);
    expect(provenanceCite(tex)).toBe(cite);
  });
});

describe("typesetCached", () => {
  it("finds a way to typeset what models write, and refuses what could run", async () => {
    await loadTypesetter();
    for (const tex of ["\\eqref{eq:a_b}", "\\begin{subequations} x \\end{subequations}", "\\idotsint f"]) {
      // The environment subequations is unknown to KaTeX, so that formula succeeds only on a retry
      // with its \begin and \end removed.
      expect(typesetCached(tex, true), tex).toContain("katex");
    }
    expect(typesetCached("\\frac{1}{", false)).toBeNull();
    expect(typesetCached("\\href{javascript:alert(1)}{x}", false)).not.toContain("href=");
    expect(typesetCached("\\text{<img src=x onerror=alert(1)>}", false)).not.toContain("<img");
  });
});
