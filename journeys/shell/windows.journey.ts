/*
 * Two journeys about windows and the host they share. The first opens a folder and its subfolder
 * in two pages and checks that each follows its own project. The second takes the host away during
 * an edit and expects both the text and the file tree to catch up afterwards.
 */
import { expect, openProject, test } from "../support/workspace";

test("two windows on one host work on different projects", async ({ page, context, workspace }) => {
  await workspace.write("one.md", "from the first");
  await workspace.write("Other/two.md", "from the second");
  await openProject(page, workspace);
  await page.getByRole("treeitem", { name: "one.md" }).click();

  const second = await context.newPage();
  // Only `folder` differs, so both pages load the same address.
  await openProject(second, { ...workspace, folder: `${workspace.folder}/Other` });
  await second.getByRole("treeitem", { name: "two.md" }).click();
  await expect(second.getByText("from the second")).toBeVisible();
  await expect(second.getByRole("tab")).toHaveCount(1);

  // The first window still follows its own folder.
  await expect(page.getByText("from the first")).toBeVisible();
  await workspace.write("three.md", "new");
  await expect(page.getByRole("treeitem", { name: "three.md" })).toBeVisible();
  // This comes after the first window has shown the file; checked earlier, the absence would prove
  // nothing.
  await expect(second.getByRole("treeitem", { name: "three.md" })).toHaveCount(0);
});

test("what is typed while the host is away is saved when it is back", async ({ page, workspace }) => {
  await workspace.write("code/fit.tex", "before");
  await openProject(page, workspace);
  await page.getByRole("treeitem", { name: "code" }).click();
  await page.getByRole("treeitem", { name: "fit.tex" }).click();
  const text = page.getByRole("tabpanel", { name: "fit.tex" }).getByRole("textbox").first();
  await expect(text).toBeVisible();

  await workspace.stop();
  // Typing waits for this message, so the save surely falls into the time without a host.
  await expect(page.getByText("Quillmar's host is not running.")).toBeVisible();
  // The pointer stays on the sidebar, which would hide otherwise.
  await text.focus();
  await page.keyboard.press("Control+End");
  await page.keyboard.type(" and after");
  await page.keyboard.press("Control+s");
  // This goes straight to the disk while no host can notice it, so the tree has to find it later.
  await workspace.write("meanwhile.md", "written by another program");

  await workspace.start();
  await expect(page.getByText("Quillmar's host is not running.")).toBeHidden();
  await expect.poll(() => workspace.read("code/fit.tex")).toBe("before and after");
  await expect(page.getByRole("treeitem", { name: "meanwhile.md" })).toBeVisible();
  // The host knows the window's project again.
  await workspace.write("new.md", "new");
  await expect(page.getByRole("treeitem", { name: "new.md" })).toBeVisible();
});
