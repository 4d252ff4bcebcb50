/*
 * Pins down how the raw result of a Python run becomes the content of a cell, and how run times
 * read. The functions under test take plain values and return plain values, so no engine or canvas
 * is needed; "/p" stands for the project's folder.
 */
import { describe, expect, it } from "vitest";
import { contentOfRun, formatRunTime, splitWarnings, withSympyPrelude } from "./codeCell";

/**
 * A place, the warning itself and an indented source line, which have to stay together.
 */
const WARNING = "cell.py:3: DeprecationWarning: old\n  np.old()";

describe("a code cell's run", () => {
  it("parts warnings from errors", () => {
    // "ValueError" starts at the margin, and that ends the warning.
    expect(splitWarnings(`${WARNING}\nValueError: no`)).toEqual({
      warnings: WARNING,
      errors: "ValueError: no",
    });
    expect(splitWarnings("UserWarning: careful")).toEqual({ warnings: "UserWarning: careful", errors: "" });
    expect(splitWarnings("")).toEqual({ warnings: "", errors: "" });
  });

  it("succeeds with warnings and fails with errors", () => {
    expect(contentOfRun({ success: true, stderr: WARNING }, "/p").ok).toBe(true);
    // `success` is left out here, so the failure follows from the error text alone, which ends up
    // in `stderr`.
    expect(contentOfRun({ error: "Stopped", stdout: "1" }, "/p")).toMatchObject({
      ok: false,
      stderr: "Stopped",
      stdout: "1",
    });
  });

  it("ends what was printed with the last value", () => {
    const display = { "text/plain": "2*x", "text/latex": "$2x$" };
    // The break after "a" is trimmed before the value is joined on, so no empty line comes between
    // them.
    expect(contentOfRun({ stdout: "a\n", display }, "/p").stdout).toBe("a\n2*x");
    expect(contentOfRun({ display }, "/p").stdout).toBe("2*x");
    // What a plotting call returns is dropped, as the figure itself is shown.
    const line = { "text/plain": "[<matplotlib.lines.Line2D object at 0x7f>]" };
    expect(contentOfRun({ display: line }, "/p").stdout).toBe("");
  });

  it("shows figures from wherever they are", () => {
    // Bare base64 gets the PNG prefix; what already is a data URL stays as it is.
    expect(contentOfRun({ plots: ["AA", "data:x"] }, "/p").plots).toEqual([
      "data:image/png;base64,AA",
      "data:x",
    ]);
    // Saved files take precedence over the same figures sent inline.
    expect(contentOfRun({ plots: ["AA"], plots_saved: ["a b.png"] }, "/p").plots).toEqual([
      "app-file:///p/a%20b.png",
    ]);
  });

  it("imports SymPy for a cell that leaves it out", () => {
    expect(withSympyPrelude("x", "sympy")).toMatch(/^import sympy as sp\n.*\n.*\n\nx$/s);
    expect(withSympyPrelude("from sympy import x", "sympy")).toBe("from sympy import x");
    expect(withSympyPrelude("x", "python")).toBe("x");
  });

  // Long times are rounded to whole seconds before they are split: 119,700 ms becomes 120 s and so
  // "2m 0s", never "1m 60s".
  it.each([
    [12.4, "12 ms"],
    [2500, "2.50 s"],
    [61_500, "1m 2s"],
    [119_700, "2m 0s"],
  ])("%d ms read %s", (ms, text) => expect(formatRunTime(ms)).toBe(text));
});
