/*
 * Takes a new project from its creation through a page reload. It checks the project's folders on
 * the disk, makes a document of each of four kinds through the launch dialog, then edits and saves
 * the note. The order matters: the note is made last, so its tab is the one in front when the
 * editing starts.
 */
import { access } from "node:fs/promises";
import path from "node:path";
import { expect, openProject, test } from "../support/workspace";

test("a new project gets its folders and documents, and is back with its tabs after a reload", async ({
  page,
  workspace,
}) => {
  await openProject(page, workspace);
  for (const folder of ["latex", "code", "markdowns", "My Notebooks", "literature/papers", "private"]) {
    await access(path.join(workspace.folder, folder));
  }

  // `title` is what gets typed and `file` what must come of it: "spectral_solver" as a script has
  // to end up as code/spectral_solver.py.
  const documents = [
    { kind: /^LaTeX/, begin: "New LaTeX document…", title: "50% done", file: "latex/50% done.tex" },
    { kind: /^Code/, begin: "New script…", title: "spectral_solver", file: "code/spectral_solver.py" },
    {
      kind: /^Jupyter/,
      begin: "New Jupyter notebook…",
      title: "exploration",
      file: "code/exploration.ipynb",
    },
    { kind: /^Markdown/, begin: "New markdown note…", title: "Ideas", file: "markdowns/Ideas.md" },
  ];
  for (const { kind, begin, title, file } of documents) {
    await page.getByRole("button", { name: "New Workspace / Document" }).click();
    await page
      .getByRole("dialog", { name: "New Tab / Quick Launch" })
      .getByRole("button", { name: kind })
      .click();
    await page.getByRole("button", { name: begin }).click();
    await page.keyboard.type(title);
    await page.keyboard.press("Enter");
    await expect(page.getByRole("tab", { name: path.basename(file) })).toHaveAttribute(
      "aria-selected",
      "true",
    );
    await access(path.join(workspace.folder, file));
  }
  // A bare percent sign starts a comment in LaTeX and would swallow the closing brace, so the
  // title needs `\%` although the file name keeps the plain sign.
  expect(await workspace.read("latex/50% done.tex")).toContain("\\title{50\\% done}");

  // The note's tab is open; what is written there is on the disk before the page goes.
  const note = page.getByRole("tabpanel", { name: "Ideas.md" });
  await note.getByRole("button", { name: "Edit" }).click();
  await note.getByRole("textbox").click();
  await page.keyboard.press("Control+End");
  await page.keyboard.type(" Potentials bind weakly.");
  await page.keyboard.press("Control+s");
  // The key press returns before the file is written, so the disk is polled.
  await expect.poll(() => workspace.read("markdowns/Ideas.md")).toContain("Potentials bind weakly.");

  await page.reload();
  await page.getByRole("region", { name: "Open now" }).getByRole("button", { name: "My research" }).click();
  await expect(page.getByRole("tab")).toHaveCount(documents.length);
  await expect(page.getByText("Potentials bind weakly.")).toBeVisible();
});
