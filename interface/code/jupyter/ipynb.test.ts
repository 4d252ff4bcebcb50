import { describe, expect, it } from "vitest";
import { ipynbKernelLanguage, parseIpynb } from "./ipynb";
import { stripIpythonMagics } from "./magics";
import { runResultToOutputs } from "./outputs";
import { newIpynbNotebook, serializeIpynb } from "./writeIpynb";

function file(fields: Record<string, unknown>): string {
  return JSON.stringify({ nbformat: 4, nbformat_minor: 5, metadata: {}, cells: [], ...fields });
}

describe("a notebook file", () => {
  it.each([
    ["{", /^This file is not valid JSON/],
    ["[]", /no top-level object/],
    ["null", /no top-level object/],
    [file({ nbformat: 3 }), /old format 3/],
    [file({ nbformat: 5 }), /no "nbformat": 4 field/],
    [file({ cells: undefined }), /no "cells" list/],
  ])("that is not one is refused: %s", (text, message) => {
    expect(() => parseIpynb(text)).toThrow(message);
  });

  it("comes back whole, in a stable form", () => {
    const text = file({
      nbformat: "4",
      other: { b: 1, a: 2 },
      metadata: { kernelspec: { language: "R" }, custom: [1] },
      cells: [
        { cell_type: "heading", id: "one", source: ["a\n", "b"], metadata: { z: 1, a: 1 } },
        {
          cell_type: "code",
          id: "one",
          source: "1",
          execution_count: 2,
          outputs: [
            { output_type: "execute_result", execution_count: 2, data: { "text/plain": "1\n2" }, odd: true },
          ],
        },
        { cell_type: "markdown", id: "two", source: "", attachments: { p: 1 }, outputs: [1] },
      ],
    });
    const document = parseIpynb(`\ufeff${text}`);
    expect(ipynbKernelLanguage(document)).toBe("r");
    const written = serializeIpynb(document);
    const value = JSON.parse(written) as { cells: Record<string, unknown>[] };
    expect(value).toMatchObject({ nbformat: 4, other: { a: 2, b: 1 }, metadata: { custom: [1] } });
    expect(value.cells[0]).toMatchObject({ cell_type: "code", id: "one", source: ["a\n", "b"], outputs: [] });
    expect(value.cells[1]).toMatchObject({
      outputs: [{ odd: true, metadata: {}, data: { "text/plain": ["1\n", "2"] } }],
    });
    expect(value.cells[1]?.id).toMatch(/^[0-9a-f]{8}$/);
    expect(value.cells[2]).toEqual({
      cell_type: "markdown",
      id: "two",
      metadata: {},
      source: [],
      attachments: { p: 1 },
    });
    expect(written.indexOf('"a": 2')).toBeLessThan(written.indexOf('"b": 1'));
    expect(serializeIpynb(parseIpynb(written))).toBe(written);
    expect(written).toBe(`${JSON.stringify(JSON.parse(written), null, 1)}\n`);
  });

  it("made new has a title and a first cell", () => {
    expect(parseIpynb(newIpynbNotebook("Decay")).cells.map((cell) => cell.source)).toEqual([
      "# Decay",
      "import numpy as np\nimport matplotlib.pyplot as plt",
    ]);
  });
});

describe("IPython's own lines", () => {
  it.each([
    ["%%time\nx = 1", "\nx = 1", []],
    ["%%timeit\nx = 1", "", ["%%timeit"]],
    ["\n%%bash\nls", "", ["%%bash"]],
    ["if a:\n    !ls -l\n", "if a:\n    pass\n", ["!ls -l"]],
    ["%matplotlib inline\nplot()", "pass\nplot()", []],
    ["x = (a\n  % b)", "x = (a\n  % b)", []],
    ["x = a \\\n  % b", "x = a \\\n  % b", []],
    ['t = """\n%d items\n!"""\n%time f()', 't = """\n%d items\n!"""\npass', ["%time f()"]],
    ["s = '('  # (\n%time f()", "s = '('  # (\npass", ["%time f()"]],
    ["s = 'it\\'s ('\n!ls", "s = 'it\\'s ('\npass", ["!ls"]],
  ])("in %j", (code, expected, skipped) => {
    expect(stripIpythonMagics(code)).toEqual({ code: expected, skipped, skippedCell: expected === "" });
  });
});

it("stores a run's result in the order in which it is read", () => {
  const outputs = runResultToOutputs(
    {
      stdout: "printed",
      stderr: "warned",
      plots: ["png"],
      display: { "text/plain": "3" },
      error: { type: "ValueError", message: "no", traceback: "", user_traceback: "" },
    },
    7,
  );
  expect(outputs.map((output) => output.name ?? output.output_type)).toEqual([
    "stdout",
    "display_data",
    "stderr",
    "execute_result",
    "error",
  ]);
  expect(outputs.at(-1)?.traceback).toEqual(["ValueError: no"]);
});
