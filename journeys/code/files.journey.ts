/*
 * Edits files in the code editor and compares what lies on the disk afterwards, byte for byte
 * where it matters. The cases are those in which a save could do harm: bytes that are not text,
 * Windows line ends, a folder in the file's place, a very long line, and a file changed by another
 * program during an edit.
 */
import { mkdir, readFile, rm } from "node:fs/promises";
import path from "node:path";
import { expect, openProject, test } from "../support/workspace";
import { openFile, openOnly, paneOf } from "./editor";

test("what is not text is shown as such and never written", async ({ page, workspace }) => {
  // Byte E9 followed by a line end is not valid UTF-8. The second file is valid UTF-8, but holds a
  // zero byte.
  const files = { "latin.py": Buffer.from("x = 'caf\xE9'\n", "latin1"), "zero.py": Buffer.from("a = 1\0\n") };
  for (const [name, bytes] of Object.entries(files)) await workspace.write(name, bytes);
  await openProject(page, workspace);
  for (const [name, bytes] of Object.entries(files)) {
    await page.getByRole("treeitem", { name }).click();
    await expect(paneOf(page, name).getByText(`"${name}" is not a text file`)).toBeVisible();
    await page.keyboard.press("ControlOrMeta+s");
    expect(await readFile(path.join(workspace.folder, name))).toEqual(bytes);
  }
});

test("line ends stay as they are, and only a real save counts as one", async ({ page, workspace }) => {
  await openOnly(page, workspace, "windows.py", "a = 1\r\nb = 2\r\n");
  const pane = paneOf(page, "windows.py");
  await page.keyboard.press("ControlOrMeta+End");
  // The typed line end is a bare \n, yet the file must get \r\n like its other lines.
  await page.keyboard.type("c = 3\n");
  await expect(pane.getByText("Unsaved")).toBeVisible();
  await pane.getByRole("button", { name: "Save" }).click();
  await expect(pane.getByRole("button", { name: "Saved" })).toBeVisible();
  expect(await workspace.read("windows.py")).toBe("a = 1\r\nb = 2\r\nc = 3\r\n");

  // A folder has taken the file's place.
  await page.keyboard.type("d = 4\n");
  await rm(path.join(workspace.folder, "windows.py"));
  await mkdir(path.join(workspace.folder, "windows.py"));
  // The pattern takes both "Save" and "Saved", whichever the button reads at this moment.
  await pane.getByRole("button", { name: /^Saved?$/ }).click();
  await expect(pane.getByRole("alert")).toContainText("nothing was written over it");
  await expect(pane.getByRole("button", { name: "Saved" })).toHaveCount(0);
  await expect(pane.getByText("Unsaved")).toBeVisible();
});

test("a line of a megabyte can be edited", async ({ page, workspace }) => {
  // 9 characters times 115,000, plus 9 around them, make 1,035,009; with "my_" typed in front the
  // file has 1,035,012.
  const line = `data = [${"1234567, ".repeat(115_000)}]`;
  await workspace.write("data.py", line);
  await openProject(page, workspace);
  await openFile(page, "data.py");
  await page.keyboard.type("my_");
  await page.keyboard.press("ControlOrMeta+s");
  await expect.poll(() => workspace.read("data.py").then((text) => text.length)).toBe(line.length + 3);
});

test("what another program wrote meanwhile is never lost, nor what the user did", async ({
  page,
  workspace,
}) => {
  const text = await openOnly(page, workspace, "shared.py", "a = 1\n");
  await page.keyboard.type("mine = ");
  await workspace.write("shared.py", "a = 2\n");
  await page.keyboard.press("ControlOrMeta+s");
  await page.getByRole("button", { name: "Load the file's" }).click();
  await expect(text).toHaveText("a = 2");
  await text.focus();
  // Loading the file's text is one step in the editor's history, so undo brings the user's line
  // back. The file keeps "a = 2", since undoing does not save.
  await page.keyboard.press("ControlOrMeta+z");
  await expect(text).toHaveText("mine = a = 1");
  expect(await workspace.read("shared.py")).toBe("a = 2\n");
});
