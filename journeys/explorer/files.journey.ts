import type { Page } from "@playwright/test";
import { access } from "node:fs/promises";
import path from "node:path";
import { expect, openProject, test } from "../support/workspace";

async function choose(page: Page, file: string, entry: string): Promise<void> {
  await page.getByRole("treeitem", { name: file }).click({ button: "right" });
  await page.getByRole("menuitem", { name: entry }).click();
}

test("files are renamed, moved and deleted, and none replaces another", async ({ page, workspace }) => {
  await workspace.write("draft.md", "my draft");
  await workspace.write("other.md", "another text");
  await workspace.write("markdowns/other.md", "an older text");
  await openProject(page, workspace);
  const file = (name: string) => page.getByRole("treeitem", { name, exact: true });
  const refusal = page.getByRole("alert").filter({ hasText: '"other.md" is already there' });

  await choose(page, "draft.md", "Rename");
  const field = page.getByRole("textbox", { name: "New name" });
  await expect(field).toBeFocused();
  await field.fill("other.md");
  await field.press("Enter");
  await expect(refusal).toBeVisible();
  await refusal.getByRole("button", { name: "Dismiss" }).click();
  expect(await workspace.read("draft.md")).toBe("my draft");
  expect(await workspace.read("other.md")).toBe("another text");

  await choose(page, "draft.md", "Rename");
  await field.fill("Final #1 (50%).md");
  await field.press("Enter");
  await expect(file("Final #1 (50%).md")).toBeVisible();
  expect(await workspace.read("Final #1 (50%).md")).toBe("my draft");

  await file("Final #1 (50%).md").dragTo(file("markdowns"));
  await expect(file("Final #1 (50%).md")).toHaveCount(0);
  expect(await workspace.read("markdowns/Final #1 (50%).md")).toBe("my draft");
  await file("other.md").dragTo(file("markdowns"));
  await expect(refusal).toBeVisible();
  expect(await workspace.read("markdowns/other.md")).toBe("an older text");

  await file("other.md").click();
  await expect(page.getByText("another text")).toBeVisible();
  await choose(page, "other.md", "Delete");
  await page
    .getByRole("dialog", { name: 'Delete "other.md"?' })
    .getByRole("button", { name: "Delete" })
    .click();
  await expect(file("other.md")).toHaveCount(0);
  await expect(page.getByRole("tab", { name: "other.md" })).toHaveCount(0);
  await expect(access(path.join(workspace.folder, "other.md"))).rejects.toThrow();
});
