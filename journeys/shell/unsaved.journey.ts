/*
 * Makes one unsaved edit in fit.py and then tries three things that would take its tab away:
 * closing it, renaming the file and opening another project. The first two questions are
 * cancelled, so the same edit must live on until the third, where it is saved.
 */
import { mkdir } from "node:fs/promises";
import path from "node:path";
import { expect, openProject, test } from "../support/workspace";

test("unsaved code is asked about before its tab or its project goes", async ({ page, workspace }) => {
  await workspace.write("fit.py", "a = 1\n");
  await mkdir(path.join(workspace.folder, "Other"));
  await openProject(page, workspace);
  await page.getByRole("treeitem", { name: "fit.py" }).click();
  const tab = page.getByRole("tab", { name: "fit.py" });
  const editor = page.getByRole("tabpanel", { name: "fit.py" }).getByRole("textbox").first();
  const question = page.getByRole("dialog", { name: /^Save the changes to "fit\.py"/ });
  await editor.click();
  await page.keyboard.press("Control+End");
  await page.keyboard.type("b = 2");

  await tab.getByRole("button", { name: "Close tab" }).click();
  await question.getByRole("button", { name: "Cancel" }).click();
  await expect(editor).toContainText("b = 2");

  // The Enter that ends the renaming brings up the question and must not answer it.
  await page.getByRole("treeitem", { name: "fit.py" }).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Rename" }).click();
  await page.getByRole("textbox", { name: "New name" }).fill("fits.py");
  await page.keyboard.press("Enter");
  await question.getByRole("button", { name: "Cancel" }).click();
  // Read under the old name: the cancelled renaming has left the file where it was, and the typed
  // text has not been written.
  expect(await workspace.read("fit.py")).toBe("a = 1\n");

  // Another project: the question comes first, and "Save" writes what was typed.
  await page.getByRole("button", { name: "Projects" }).click();
  await page.getByRole("button", { name: "Open folder" }).click();
  await page.getByRole("textbox", { name: "Path" }).fill(path.join(workspace.folder, "Other"));
  await page.getByRole("button", { name: "Choose", exact: true }).click();
  await question.getByRole("button", { name: "Save", exact: true }).click();
  await expect(page.getByRole("button", { name: "Other", exact: true })).toBeVisible();
  await expect(tab).toHaveCount(0);
  // Control+End had put the cursor behind the final line break, so `b = 2` stands on a line of its
  // own, with no break after it.
  expect(await workspace.read("fit.py")).toBe("a = 1\nb = 2");
});
