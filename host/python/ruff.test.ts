/*
 * Puts short texts through `ruff.ask` and its real worker, and checks positions, the marks on
 * fixes and the wording of syntax errors.
 */
import { expect, test } from "vitest";
import { ruff } from "./ruff";

test("findings count columns in code points, and only fixes that keep the program's meaning are safe", async () => {
  const { diagnostics } = await ruff.ask("check", 'import os\ndef f():\n    x = "😀"; import json\n');
  const found = diagnostics?.map(({ code, location, fix }) => [
    code,
    location.row,
    location.column,
    fix?.applicability,
  ]);
  // The emoji counts as one column: the quote stands at 9, the emoji at 10, the semicolon at 12
  // and `json` at 21. In UTF-16 units the last two would be 13 and 22.
  expect(found?.toSorted()).toEqual([
    ["E702", 3, 12, undefined],
    ["F401", 1, 8, "safe"],
    ["F401", 3, 21, "safe"],
    ["F841", 3, 5, "unsafe"],
  ]);
});

test("imports may stand in any cell", async () => {
  const source = "# %%\nx = 1\n# %%\nimport os\n\nprint(os, x)\n";
  expect(await ruff.ask("check", source)).toMatchObject({ success: true, diagnostics: [] });
});

test("formats, and says where a text cannot be read", async () => {
  expect(await ruff.ask("format", "x=[1,2 ,3]")).toMatchObject({ success: true, text: "x = [1, 2, 3]\n" });
  const broken = await ruff.ask("format", "x = 1\ndef f(:\n");
  expect(broken.success).toBe(false);
  expect(broken.error).toContain("(line 2)");
});
