/*
 * Checks that notebook work survives a reload, a stopped host, a damaged file and a second window.
 * The journeys write with the pen or the keyboard, disturb the page or the file, and then compare
 * what is shown with what Ink.rnb holds. The last one depends on the order in which its two
 * windows open their editors and type.
 */
import type { Page } from "@playwright/test";
import { expect, test } from "../support/workspace";
import { hasInk, line, object, openNotebook, Pen, readNotebook, reopenNotebook } from "./notebook";

test("what is written just before a reload is there after it", async ({ page, workspace }) => {
  const paper = await openNotebook(page, workspace);
  const pen = await Pen.on(page, paper);
  // The browser may ask before it leaves.
  page.on("dialog", (dialog) => void dialog.accept());
  await pen.write(...line([200, 300], [300, 300]));
  // Nothing waits for a save between lifting the pen and the reload, as that gap is what is
  // tested.
  await page.reload();
  await page.getByRole("button", { name: "My research" }).click();
  // The file is not clicked again: the notebook has to come back by itself once the project is
  // open.
  const again = page.getByRole("application", { name: "Notebook page" });
  await expect.poll(() => hasInk(again, [250, 300])).toBe(true);
});

test("writing goes on while the host is away, and is saved when it is back", async ({ page, workspace }) => {
  const paper = await openNotebook(page, workspace);
  const pen = await Pen.on(page, paper);
  await pen.write(...line([200, 300], [300, 300]));
  // The host goes right after the first stroke, and two more are written while it is away. Three
  // objects on the disk later mean that none was lost.
  await workspace.stop();
  await expect(page.getByText("Quillmar's host is not running.")).toBeVisible();
  await pen.write(...line([200, 350], [300, 350]));
  await expect(page.getByText("Saving…")).toBeVisible();
  await pen.write(...line([200, 400], [300, 400]));
  await workspace.start();
  await expect.poll(async () => (await readNotebook(workspace)).objects.length).toBe(3);
  await expect(page.getByText(/^Saved \d/)).toBeVisible();
});

test("a damaged notebook says so and stays as it is", async ({ page, workspace }) => {
  await openNotebook(page, workspace);
  await page.getByRole("button", { name: "Close tab" }).click();
  // The text breaks off inside an object, so it cannot be parsed as JSON.
  const damaged = '{"id":"nb_journey","title":"Ink","objects":[{"id":"a","ty';
  await workspace.write("Ink.rnb", damaged);
  await page.getByRole("treeitem", { name: "Ink.rnb" }).click();
  await expect(page.getByRole("alert")).toContainText("nothing will be saved over it");
  // The file must stay the same to the letter, even though the notebook was opened.
  expect(await workspace.read("Ink.rnb")).toBe(damaged);

  await workspace.write("Ink.rnb", JSON.stringify({ id: "nb_journey", title: "Mended", objects: [] }));
  await page.getByRole("button", { name: "Try again" }).click();
  await reopenNotebook(page);
  await expect(page.getByRole("textbox", { name: "Notebook Title" })).toHaveValue("Mended");
});

test("two windows on one notebook show each other's work and keep all of it", async ({
  page,
  context,
  workspace,
}) => {
  // The text starts at x 400, clear of the stroke that the other window draws from 200 to 300.
  const here = await openNotebook(page, workspace, {
    objects: [object("text", "paragraph", { x: 400, y: 300, width: 200 }, { text: "Heat flows" })],
  });
  const other = await context.newPage();
  await other.goto(workspace.address);
  await other.getByRole("button", { name: "My research" }).click();
  const there = await reopenNotebook(other);
  await (await Pen.on(other, there)).write(...line([200, 300], [300, 300]));
  await editText(other);
  await other.keyboard.insertText(" downhill");
  await other.getByRole("button", { name: "Done" }).click();
  await expect.poll(() => hasInk(here, [250, 300])).toBe(true);
  await expect(here.getByText("Heat flows downhill")).toBeVisible();

  // Neither has seen yet what the other one writes.
  await editText(other);
  // Both editors are open before either types, so both start from "Heat flows downhill".
  await editText(page);
  await other.keyboard.insertText(", slowly");
  await page.keyboard.insertText(", at once");
  // Done is pressed in this window alone, yet the text typed in the other one is expected in the
  // file too.
  await page.getByRole("button", { name: "Done" }).click();
  // Strokes have no text and drop out through the empty list.
  const texts = async () =>
    (await readNotebook(workspace)).objects.flatMap(({ content }) => content.text ?? []);
  // Both versions must be kept, as two texts; the set leaves their order open.
  await expect
    .poll(async () => new Set(await texts()))
    .toEqual(new Set(["Heat flows downhill, at once", "Heat flows downhill, slowly"]));
  await expect(there).toContainText("at once");
  await expect(here).toContainText("slowly");
});

/** Puts the caret to the end of the notebook's only text. */
async function editText(page: Page): Promise<void> {
  await page.bringToFront();
  await page.getByRole("button", { name: /^Select &/ }).click();
  // Playwright wants a single match for a click, so this works until the two versions stand side
  // by side.
  await page.getByText(/^Heat flows/).click();
  await page.getByRole("button", { name: "Edit", exact: true }).click();
  await page.getByRole("textbox", { name: "Text" }).press("Control+End");
}
