/*
 * Changes files through the explorer with the mouse, with the keyboard alone and from outside, and
 * checks both the rows shown and the disk. A name already taken must lead to a refusal that leaves
 * both files whole. Changes made by another program must appear by themselves, except after the
 * project's folder was away, when the user asks for a new try.
 */
import type { Page } from "@playwright/test";
import { access, rename, rm } from "node:fs/promises";
import path from "node:path";
import { expect, openProject, test } from "../support/workspace";

/**
 * The name is matched as a part of a row's name, so it must fit exactly one visible row;
 * Playwright refuses to click when there are several.
 */
async function choose(page: Page, file: string, entry: string): Promise<void> {
  await page.getByRole("treeitem", { name: file }).click({ button: "right" });
  await page.getByRole("menuitem", { name: entry }).click();
}

test("files are renamed, moved and deleted, and none replaces another", async ({ page, workspace }) => {
  await workspace.write("draft.md", "my draft");
  await workspace.write("other.md", "another text");
  // Waits in the folder for the drag further down, which must not replace it.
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
  // The same message is expected again after the drag, so the first one has to go or it would be
  // taken for the second.
  await refusal.getByRole("button", { name: "Dismiss" }).click();
  expect(await workspace.read("draft.md")).toBe("my draft");
  expect(await workspace.read("other.md")).toBe("another text");

  await choose(page, "draft.md", "Rename");
  await field.fill("Final #1 (50%).md");
  await field.press("Enter");
  await expect(file("Final #1 (50%).md")).toBeVisible();
  expect(await workspace.read("Final #1 (50%).md")).toBe("my draft");

  await file("Final #1 (50%).md").dragTo(file("markdowns"));
  // This counts rows in the whole tree, so the folder must also stay closed after the drop.
  await expect(file("Final #1 (50%).md")).toHaveCount(0);
  expect(await workspace.read("markdowns/Final #1 (50%).md")).toBe("my draft");
  await file("other.md").dragTo(file("markdowns"));
  await expect(refusal).toBeVisible();
  expect(await workspace.read("markdowns/other.md")).toBe("an older text");

  // Opened first, so that deleting the file has a tab to close.
  await file("other.md").click();
  await expect(page.getByText("another text")).toBeVisible();
  await choose(page, "other.md", "Delete");
  await page
    .getByRole("dialog", { name: 'Delete "other.md"?' })
    .getByRole("button", { name: "Delete" })
    .click();
  await expect(file("other.md")).toHaveCount(0);
  await expect(page.getByRole("tab", { name: "other.md" })).toHaveCount(0);
  // access rejects when nothing is there, which makes the rejection the proof of the deletion.
  await expect(access(path.join(workspace.folder, "other.md"))).rejects.toThrow();
});

test("what another program does to the files shows without a reload", async ({ page, workspace }) => {
  await workspace.write("runs/first.csv", "1");
  await openProject(page, workspace);
  const row = (name: string) => page.getByRole("treeitem", { name, exact: true });
  await row("runs").click();
  await expect(row("first.csv")).toBeVisible();
  // The folder is open by now, so the new row must come without a click.
  await workspace.write("runs/second.csv", "2");
  await expect(row("second.csv")).toBeVisible();
  // Two new folders arrive together with the file. Each is opened in turn, so the inner one must
  // be known as well.
  await workspace.write("runs/new/deep/third.csv", "3");
  await row("new").click();
  await row("deep").click();
  await expect(row("third.csv")).toBeVisible();
  await rename(path.join(workspace.folder, "runs/new"), path.join(workspace.folder, "runs/old"));
  await expect(row("old")).toBeVisible();
  await expect(row("new")).toHaveCount(0);

  // Here the project's folder itself goes away, which gets a message of its own in place of a
  // tree.
  await rename(workspace.folder, `${workspace.folder} moved`);
  await expect(page.getByText("The project's folder is not there")).toBeVisible();
  await rename(`${workspace.folder} moved`, workspace.folder);
  await page.getByRole("button", { name: "Try again" }).click();
  // Removed after the return, this shows that changes are followed again.
  await rm(path.join(workspace.folder, "runs"), { recursive: true });
  // An empty tree would have no "runs" either, so a row that must stay is awaited first.
  await expect(row("code")).toBeVisible();
  await expect(row("runs")).toHaveCount(0);
});

test("the explorer works from the keyboard alone", async ({ page, workspace }) => {
  await workspace.write("draft.md", "my draft");
  await openProject(page, workspace);
  // Keys go one after another, each awaited, since a later one relies on what the earlier one did.
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  const tree = page.getByRole("tree", { name: "Files" });
  // Looked up anew at each use, so it follows the selection as it moves.
  const selected = tree.getByRole("treeitem", { selected: true });
  await expect(tree.getByRole("treeitem", { name: "draft.md" })).toBeVisible();
  await tree.focus();
  // Letters typed in the tree select the row whose name starts with them.
  await page.keyboard.type("draft");
  await press("Enter");
  await expect(page.getByRole("tab", { name: "draft.md" })).toBeVisible();

  await press("F2");
  await expect(page.getByRole("textbox", { name: "New name" })).toBeFocused();
  // Nothing is cleared first: the typed name has to replace the old one whole, its ending
  // included.
  await page.keyboard.type("final.md");
  await press("Enter");
  await expect(selected).toHaveAccessibleName("final.md");
  // The open tab goes along.
  await expect(page.getByRole("tab", { name: "final.md" })).toBeVisible();

  // Cut here and pasted below, with the target folder found by typing its name from the top of the
  // tree.
  await press("Control+x", "Home");
  await page.keyboard.type("markdowns");
  await press("Control+v");
  // Until the move is done the read fails. The catch turns that into a value that does not match,
  // and the poll goes on.
  await expect.poll(() => workspace.read("markdowns/final.md").catch(() => "")).toBe("my draft");

  // The folder's own panel, then a new folder in it.
  await press("Tab", "Enter");
  await page.getByRole("button", { name: "New Subfolder" }).focus();
  await press("Enter");
  await page.keyboard.type("old");
  await press("Enter");
  await tree.focus();
  // The first arrow opens the folder, the second steps to its first entry. The new folder must
  // therefore stand before final.md.
  await press("ArrowRight");
  await expect(tree.getByRole("treeitem", { name: "old" })).toBeVisible();
  await press("ArrowRight");
  await expect(selected).toHaveAccessibleName("old");

  // Shift+F10 opens the menu of the selected row, and End goes to its last entry.
  await press("Shift+F10", "End");
  await expect(page.getByRole("menuitem", { name: "Delete" })).toBeFocused();
  await press("Enter");
  await expect(page.getByRole("dialog", { name: 'Delete "old"?' })).toBeVisible();
  // No Tab is needed, so the dialog must open with its confirming button in focus.
  await press("Enter");
  await expect(page.getByRole("treeitem", { name: "old" })).toHaveCount(0);
});

// Dropping on the message field attaches the file, and its name must arrive whole, with the space
// and the # in it.
test("a file is dragged from the explorer to the assistant", async ({ page, workspace }) => {
  await workspace.write("fit #1.py", "print(1)");
  await openProject(page, workspace);
  await page.getByRole("button", { name: "Quillmar assistant" }).click();
  await page
    .getByRole("treeitem", { name: "fit #1.py" })
    .dragTo(page.getByRole("textbox", { name: "Message" }));
  await expect(page.getByRole("list", { name: "Attached files" })).toHaveText("fit #1.py");
});
