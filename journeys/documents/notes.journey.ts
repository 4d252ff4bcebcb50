/*
 * Reads and edits notes in the document view, where leaving the editor for the preview is what
 * writes the file. The tests set this against other programs that change, move or remove the same
 * file, and against files that cannot be shown as text. The last two look at the rendered note:
 * what is copied out of it, and pictures found by relative path.
 */
import type { Page } from "@playwright/test";
import { rename, rm } from "node:fs/promises";
import { expect, openProject, test } from "../support/workspace";

/**
 * The doubled backslash is a single one in the note. The table's rule has one dash per column,
 * which tells a copy of the source from one made out of the rendered table.
 */
const NOTE = `# Waves

The speed is $c = \\lambda f$ here.

$$
E = h f
$$

| n | value |
| - | - |
| 1 | $n^2$ |
`;

function openFile(page: Page, name: string): Promise<void> {
  return page.getByRole("treeitem", { name }).click();
}

/**
 * Waiting for the focus matters: keys pressed before it would not reach the source.
 */
async function edit(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Edit" }).click();
  await expect(page.getByRole("textbox", { name: "Markdown source" })).toBeFocused();
}

/**
 * Asks the page for the clipboard, which works only where the browser lets it read there.
 */
function copied(page: Page): Promise<string> {
  return page.evaluate(() => navigator.clipboard.readText());
}

test("a note is edited, and found again after a reload", async ({ page, workspace }) => {
  await workspace.write("notes.md", "First line\r\nSecond line\r\n");
  await openProject(page, workspace);
  await openFile(page, "notes.md");
  await edit(page);
  await page.keyboard.press("Control+End");
  await page.keyboard.type("Third line with $x^2$");
  // Nothing else saves the text in this test. The file may be written a little later, hence the
  // poll.
  await page.getByRole("button", { name: "Preview" }).click();
  await expect
    .poll(() => workspace.read("notes.md"))
    .toBe("First line\r\nSecond line\r\nThird line with $x^2$");

  await page.reload();
  // The project is chosen again after the reload, but the note is not: it has to be open by
  // itself.
  await page
    .getByRole("button", { name: /My research/ })
    .first()
    .click();
  await expect(page.getByText("Third line with")).toBeVisible();
});

test("a change on the disk appears in a note, and never takes the place of an edit", async ({
  page,
  workspace,
}) => {
  await workspace.write("notes.md", "From the start");
  await openProject(page, workspace);
  await openFile(page, "notes.md");
  await expect(page.getByText("From the start")).toBeVisible();
  await workspace.write("notes.md", "From another program");
  await expect(page.getByText("From another program")).toBeVisible();

  await edit(page);
  // The cursor stands at the start of the note, so the text becomes "Mine. From another program".
  await page.keyboard.type("Mine. ");
  await workspace.write("notes.md", "Theirs");
  await page.getByRole("button", { name: "Preview" }).click();
  const question = page.getByRole("dialog");
  await expect(question).toContainText("Another program changed");
  // Cancelling keeps both sides: the file still reads "Theirs" and the edit stays in the editor.
  // The next Preview therefore asks again.
  await question.getByRole("button", { name: "Cancel" }).click();
  expect(await workspace.read("notes.md")).toBe("Theirs");
  await expect(page.getByText("Mine. From another program")).toBeVisible();
  await page.getByRole("button", { name: "Preview" }).click();
  await question.getByRole("button", { name: "Mine" }).click();
  await expect.poll(() => workspace.read("notes.md")).toBe("Mine. From another program");
});

test("what is no readable text is said and left alone", async ({ page, workspace }) => {
  // In Latin-1 these bytes spell a word with an accented last letter. In UTF-8 the last one opens
  // a sequence that never ends.
  await workspace.write("old.txt", new Uint8Array([0x63, 0x61, 0x66, 0xe9]));
  // 3,000,000 bytes divided by 1024 give 2929.7, shown as 2930 KB.
  await workspace.write("huge.txt", "x".repeat(3_000_000));
  await workspace.write("gone.md", "Here");
  await openProject(page, workspace);
  await openFile(page, "old.txt");
  await expect(page.getByText("old.txt cannot be read as text")).toBeVisible();
  await openFile(page, "huge.txt");
  await expect(page.getByText("is 2930 KB and would freeze the editor.")).toBeVisible();
  await expect(page.getByRole("button", { name: "Edit" })).toHaveCount(0);

  await openFile(page, "gone.md");
  await expect(page.getByText("Here", { exact: true })).toBeVisible();
  const file = `${workspace.folder}/gone.md`;
  await rename(file, `${file}.away`);
  await expect(page.getByText("gone.md is not there")).toBeVisible();
  // Once the file is back under its name, the open note shows it again without a click.
  await rename(`${file}.away`, file);
  await expect(page.getByText("Here", { exact: true })).toBeVisible();
  await rm(file);
});

test("a formula and a table are copied from a note as Markdown", async ({ page, workspace }) => {
  await workspace.write("waves.md", NOTE);
  await openProject(page, workspace);
  await openFile(page, "waves.md");
  await expect(page.locator(".katex").first()).toBeVisible();
  await page.getByText("The speed is").selectText();
  await page.keyboard.press("Control+c");
  // The copy holds the formula's source between its dollar signs, not the typeset letters.
  expect(await copied(page)).toBe("The speed is $c = \\lambda f$ here.");
  await page.getByRole("table").selectText();
  await page.keyboard.press("Control+c");
  // Three dashes where the note has one: this Markdown is written anew from the table.
  expect(await copied(page)).toBe("| n | value |\n| --- | --- |\n| 1 | $n^2$ |");

  // Editors keep a copy of their own.
  await edit(page);
  await page.keyboard.press("Control+a");
  await page.keyboard.press("Control+c");
  // In the editor the copy is the source itself, with single dashes and the final line end.
  expect(await copied(page)).toBe(NOTE);
});

test("a note shows the pictures that lie beside it", async ({ page, workspace }) => {
  const drawing =
    '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30"><rect width="40" height="30"/></svg>';
  await workspace.write("figures/first run.svg", drawing);
  // The link writes the space as %20 while the file has a real one, so the path must be decoded
  // before it is looked up.
  await workspace.write("decay.md", "![Decay](figures/first%20run.svg)");
  await openProject(page, workspace);
  await page.getByRole("treeitem", { name: "decay.md" }).click();
  const picture = page.getByRole("img", { name: "Decay" });
  // The natural width is 0 until a picture has loaded, and stays 0 if it cannot; 40 is the width
  // set in the drawing.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(40);
});
