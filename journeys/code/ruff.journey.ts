/*
 * Takes one untidy file through ruff's mark, its quick fix and its formatter, then undoes the
 * formatting and saves. sys is used and os is not, so the fix concerns the first line.
 */
import { expect, test } from "../support/workspace";
import { openOnly, paneOf } from "./editor";

const UNTIDY = "import os\nimport sys\n\nprint( sys.path [0] )\nvalues=[1,2 ,3]\n";

test("ruff marks an unused import, mends it, and formats in one step", async ({ page, workspace }) => {
  const text = await openOnly(page, workspace, "tidy.py", UNTIDY);
  const pane = paneOf(page, "tidy.py");
  await text.locator(".cm-lintRange-warning", { hasText: "os" }).hover();
  await page.getByRole("button", { name: "Remove unused import: `os`" }).click();
  await expect(text).not.toContainText("import os");

  await pane.getByRole("button", { name: "Format" }).click();
  await expect(pane.getByText("Formatted", { exact: true })).toBeVisible();
  await expect(text).toContainText("values = [1, 2, 3]");
  // One undo takes back the whole formatting but not the removed import, so the file equals UNTIDY
  // without its first line.
  await page.keyboard.press("ControlOrMeta+z");
  await page.keyboard.press("ControlOrMeta+s");
  await expect.poll(() => workspace.read("tidy.py")).toBe(UNTIDY.replace("import os\n", ""));
});
