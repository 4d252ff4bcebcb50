/*
 * Cuts the stored list of tabs short while the host is stopped, then checks that the notice names
 * the copy set aside and that the project still opens.
 */
import { readdir, writeFile } from "node:fs/promises";
import path from "node:path";
import { expect, openProject, test } from "../support/workspace";

test("a damaged list of tabs is named and kept, and the rest of the session is back", async ({
  page,
  workspace,
}) => {
  await workspace.write("a.md", "hello");
  await openProject(page, workspace);
  await page.getByRole("treeitem", { name: "a.md" }).click();
  const data = path.join(workspace.home, "data");
  const stored = async () => (await readdir(data)).filter((name) => name.startsWith("tabs-"));
  // The list is stored some time after the click, so its file is awaited before its name is taken.
  await expect.poll(stored).toHaveLength(1);
  const [name = ""] = await stored();

  await workspace.stop();
  await writeFile(path.join(data, name), '[{"id": "/half of a');
  await workspace.start();
  await page.reload();
  const notice = page.getByRole("alert").filter({ hasText: "The list of open tabs cannot be read." });
  await expect(notice).toContainText(`${name}.damaged-`);
  // Just the renamed file is left under this prefix.
  expect(await stored()).toEqual([expect.stringContaining(`${name}.damaged-`)]);
  await page.getByRole("region", { name: "Open now" }).getByRole("button", { name: "My research" }).click();
  await expect(page.getByRole("treeitem", { name: "a.md" })).toBeVisible();
});
