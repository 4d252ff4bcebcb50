/*
 * Works through the projects home, the file tree, the tabs and the editor with keys, checking
 * after most steps where the focus is. Each key acts on what the one before has focused, so the
 * order of the steps matters and a lost focus shows up at once. A few steps use the mouse, or set
 * the focus directly, to reach a starting point.
 */
import { mkdir } from "node:fs/promises";
import path from "node:path";
import { expect, openProject, test } from "../support/workspace";

test("the projects home works from the keyboard alone", async ({ page, workspace }) => {
  await page.goto(workspace.address);
  const heading = page.getByRole("heading", { name: /^Projects/ });
  await expect(heading).toBeVisible();

  // Seven projects, each set up with Tab, Enter and the chooser's path.
  const names = ["Alpha", "Beta", "Gamma", "Delta", "Epsilon", "Zeta", "Eta"];
  for (const name of names) await mkdir(path.join(workspace.folder, name));
  await page.keyboard.press("Tab");
  await expect(page.getByRole("button", { name: "New project" }).first()).toBeFocused();
  await page.keyboard.press("Enter");
  await expect(page.getByRole("textbox", { name: "Path" })).toBeFocused();
  // Selects the path already in the field, so that typing replaces it.
  await page.keyboard.press("Control+a");
  await page.keyboard.type(path.join(workspace.folder, "Alpha"));
  await page.keyboard.press("Enter");
  await expect(page.getByRole("tree", { name: "Files" })).toBeVisible();
  // Only Alpha goes through the chooser. The other six are saved straight through the bridge,
  // which is quicker, and appear after the page is loaded again.
  await page.evaluate(
    async ([folder, names]) => {
      const now = Math.floor(Date.now() / 1000);
      for (const [index, name] of names.entries()) {
        const record = { id: name, name, status: "active", last_path: `${folder}/${name}` };
        // Each project is a second older than the one before, from Beta at now - 1 to Eta at now -
        // 6. This fixes the order of the rows that the arrows walk through below.
        await desktopBridge?.saveProject?.({ ...record, created_at: now, updated_at: now - index - 1 });
      }
    },
    [workspace.folder, names.slice(1)] as const,
  );
  await page.reload();
  await expect(heading).toHaveText("Projects 7");

  // "/" finds a project, arrows walk through the rows, Enter opens.
  await page.keyboard.press("/");
  await page.keyboard.type("eta");
  // Beta, Zeta and Eta contain the typed letters; case does not matter.
  await expect(page.getByRole("region", { name: "3 matches" })).toBeVisible();
  await page.keyboard.press("ArrowDown");
  await expect(page.getByRole("button", { name: "Beta" })).toBeFocused();
  await page.keyboard.press("ArrowDown");
  await expect(page.getByRole("button", { name: "Zeta" })).toBeFocused();

  // Rename from the row's menu.
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("menuitem", { name: "Rename" })).toBeFocused();
  await page.keyboard.press("Enter");
  await expect(page.getByRole("textbox", { name: "Project name" })).toBeFocused();
  await page.keyboard.type("Theta");
  await page.keyboard.press("Enter");
  // Theta still contains "eta", so the renamed row stays among the matches and can take the focus
  // back.
  await expect(page.getByRole("button", { name: "Theta" })).toBeFocused();

  // Remove asks once more in its own place.
  await page.getByRole("button", { name: "Beta" }).focus();
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("menuitem", { name: "Rename" })).toBeFocused();
  // End jumps to the last entry of the menu.
  await page.keyboard.press("End");
  await expect(page.getByRole("menuitem", { name: "Remove from list" })).toBeFocused();
  await page.keyboard.press("Enter");
  await expect(page.getByRole("menuitem", { name: "Remove — click to confirm" })).toBeVisible();
  // The first Enter only changed the entry's words; this one removes the project, leaving Theta
  // and Eta.
  await page.keyboard.press("Enter");
  await expect(page.getByRole("region", { name: "2 matches" })).toBeVisible();

  // Its row is gone, and with it the focus: the arrow finds the list again.
  await page.keyboard.press("ArrowDown");
  await expect(page.getByRole("button", { name: "Theta" })).toBeFocused();
  await page.keyboard.press("Enter");
  await expect(page.getByRole("tree", { name: "Files" })).toBeVisible();
});

test("the tabs work from the keyboard", async ({ page, workspace }) => {
  await workspace.write("a.md", "first");
  await workspace.write("b.md", "second");
  await openProject(page, workspace);
  // The rows have to be there before typing can find one of them.
  await expect(page.getByRole("treeitem", { name: "a.md" })).toBeVisible();
  await page.getByRole("tree", { name: "Files" }).focus();
  // Typing a name in the tree moves to the row that begins with it.
  await page.keyboard.type("a.md");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("tab", { name: "a.md" })).toHaveAttribute("aria-selected", "true");
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("tab", { name: "b.md" })).toHaveAttribute("aria-selected", "true");

  await page.getByRole("tab", { name: "b.md" }).focus();
  // The arrow moves the focus and also shows the tab's file, without Enter.
  await page.keyboard.press("ArrowLeft");
  await expect(page.getByRole("tab", { name: "a.md" })).toBeFocused();
  await expect(page.getByText("first")).toBeVisible();
  await page.keyboard.press("Delete");
  await expect(page.getByRole("tab", { name: "a.md" })).toHaveCount(0);
  // After closing, the focus passes to the remaining tab, so the keyboard still has a place to go
  // on from.
  await expect(page.getByRole("tab", { name: "b.md" })).toBeFocused();
});

test("the cursor is back in the text with its tab, and saving reaches it from anywhere", async ({
  page,
  workspace,
}) => {
  await workspace.write("a.py", "x = 1\n");
  await workspace.write("b.md", "second");
  await openProject(page, workspace);
  await page.getByRole("treeitem", { name: "a.py" }).click();
  const text = page.getByRole("textbox", { name: "a.py" });
  await text.click();
  // Puts the cursor behind the line break, on the empty second line. The text typed later lands
  // there only if the cursor's place survived the change of tabs.
  await page.keyboard.press("Control+End");
  await page.getByRole("treeitem", { name: "b.md" }).click();
  await page.getByRole("tab", { name: "a.py" }).click();
  await expect(text).toBeFocused();
  await page.keyboard.type("y = 2");
  // The focus leaves the editor, so saving has to find the open file from the tree.
  await page.getByRole("tree", { name: "Files" }).focus();
  await page.keyboard.press("Control+s");
  // The keypress does not wait for the file to be written, so the content is polled.
  await expect.poll(() => workspace.read("a.py")).toBe("x = 1\ny = 2");
});
