/*
 * Checks which section an object belongs to, on the screen and in the file, while sections are
 * inserted, moved, collapsed, merged and deleted. On the screen this is judged by position,
 * comparing the boxes of notes and sections; in the file it is judged by cellId. The steps of the
 * first journey build on each other, so the order of sections at any point follows from the steps
 * before it.
 */
import type { Page } from "@playwright/test";
import type { CanvasObject } from "../../bridge/notebooks";
import { expect, test } from "../support/workspace";
import { hasInk, line, object, openNotebook, Pen, readNotebook } from "./notebook";

/**
 * The text doubles as the id, so the saved file can be compared by the notes' names.
 */
function note(cellId: string | null, text: string): CanvasObject {
  return object(text, "paragraph", { x: 80, y: 60, width: 300, height: 40, cellId }, { text, isRich: true });
}

/** What stands in a section, from its header to the next one. */
async function notesIn(page: Page, title: string): Promise<string[]> {
  // A section that is not drawn has no box and gives an empty list, as a hidden note is left out
  // below.
  const band = await page.getByRole("region", { name: title, exact: true }).boundingBox();
  const notes = await page.getByText(/^Note (one|two|three)/).all();
  const places = await Promise.all(
    notes.map(async (one) => ({ text: await one.innerText(), box: await one.boundingBox() })),
  );
  // A note counts by its upper edge alone, so one that reaches beyond the section's end still
  // belongs to it.
  return places.flatMap(({ text, box }) =>
    band && box && box.y > band.y && box.y < band.y + band.height ? [text] : [],
  );
}

test("objects stay with their section, and undo brings them back after a merge and a deletion", async ({
  page,
  workspace,
}) => {
  await page.setViewportSize({ width: 1440, height: 1600 });
  const paper = await openNotebook(page, workspace, {
    cells: ["Aim", "Method", "Results"].map((title) => ({ id: title, title, level: "section" })),
    // What names no section stands in the first one, and stays there when another becomes the first.
    objects: [note(null, "Note one"), note("Method", "Note two"), note("Results", "Note three")],
  });
  const headers = paper.getByRole("region").locator("header");
  const menuOf = (title: string) =>
    page
      .getByRole("region", { name: title, exact: true })
      .getByRole("button", { name: "Section actions" })
      .click();
  await expect.poll(() => notesIn(page, "Results")).toEqual(["Note three"]);

  // The first of these buttons puts the new section second, between Aim and Method, which is why
  // its header is looked up at index 1.
  await page.getByRole("button", { name: "Insert a section here" }).first().click();
  await expect(headers).toHaveCount(4);
  await page.getByRole("button", { name: "Dismiss" }).click();
  await menuOf("Untitled");
  await page.getByRole("menuitem", { name: "Rename section" }).click();
  await page.getByRole("textbox", { name: "Section title" }).fill("Earlier work");
  await page.keyboard.press("Enter");
  await expect(headers.nth(1)).toContainText("Earlier work");
  // Method has moved down to make room, and its note must have moved along.
  await expect.poll(() => notesIn(page, "Method")).toEqual(["Note two"]);

  // The order is now Results, Aim, Earlier work, Method.
  await page.getByText("Results", { exact: true }).dragTo(page.getByText("Aim", { exact: true }));
  await expect(headers.first()).toContainText("Results");
  await expect.poll(() => notesIn(page, "Results")).toEqual(["Note three"]);

  const aim = page.getByRole("region", { name: "Aim", exact: true });
  await aim.getByRole("button", { name: "Collapse" }).click();
  await expect(page.getByText("Note one")).toBeHidden();
  await aim.getByRole("button", { name: "Expand" }).click();
  // Expanding has to put the note back within Aim's bounds, not merely show it again.
  await expect.poll(() => notesIn(page, "Aim")).toEqual(["Note one"]);

  // The section before Method is Earlier work, so Note two must turn up there and the headers fall
  // from four to three.
  await menuOf("Method");
  await page.getByRole("menuitem", { name: "Merge with previous" }).click();
  await expect.poll(() => notesIn(page, "Earlier work")).toEqual(["Note two"]);
  await expect(headers).toHaveCount(3);
  // One undo has to restore both the section and its hold on the note.
  await page.getByRole("button", { name: /^Undo/ }).click();
  await expect.poll(() => notesIn(page, "Method")).toEqual(["Note two"]);

  await menuOf("Aim");
  await page.getByRole("menuitem", { name: "Delete cell" }).click();
  // The deletion is confirmed first, and takes the section's note with it.
  await page.getByRole("button", { name: "Delete", exact: true }).click();
  await expect(page.getByText("Note one")).toBeHidden();
  await page.getByRole("button", { name: /^Undo/ }).click();
  await expect.poll(() => notesIn(page, "Aim")).toEqual(["Note one"]);

  const places = async () => {
    const { objects, cells = [] } = await readNotebook(workspace);
    // Pairs each section's title with the first object that names it. Earlier work is empty again
    // and gives undefined, while Note one, which began without a section, must by now name Aim.
    return cells.map(({ id, title }) => [title, objects.find(({ cellId }) => cellId === id)?.id]);
  };
  await expect.poll(places).toEqual([
    ["Results", "Note three"],
    ["Aim", "Note one"],
    ["Earlier work", undefined],
    ["Method", "Note two"],
  ]);
});

test("what is written below a collapsed section opens it and stands under what it holds", async ({
  page,
  workspace,
}) => {
  // The note runs from y 500 to 540, so whatever stands under it has a y of at least 540.
  const paper = await openNotebook(page, workspace, {
    cells: [{ id: "aim", title: "Aim", level: "section" }],
    objects: [object("low", "paragraph", { y: 500, height: 40, cellId: "aim" }, { text: "Note one" })],
  });
  await page.getByRole("button", { name: "Collapse" }).click();
  await expect(page.getByText("Note one")).toBeHidden();
  // While the section is collapsed, y 400 in view lies below it, although the opened section
  // reaches further down.
  await (await Pen.on(page, paper)).write(...line([300, 400], [500, 400]));
  await expect.poll(() => hasInk(paper, [400, 400])).toBe(true);
  await expect(page.getByText("Note one")).toBeVisible();
  // The note comes first in the file with its y of 500, hence false; the stroke comes second and
  // must have been placed at 540 or lower.
  await expect
    .poll(async () => (await readNotebook(workspace)).objects.map(({ y }) => y >= 540))
    .toEqual([false, true]);
});

test("a page can be written on from its upper edge, and its first header covers nothing", async ({
  page,
  workspace,
}) => {
  const paper = await openNotebook(page, workspace);
  await (await Pen.on(page, paper)).write(...line([300, 10], [500, 10]));
  await expect.poll(() => hasInk(paper, [400, 10])).toBe(true);
  await page.getByText("Untitled").dblclick();
  await page.getByRole("textbox", { name: "Section title" }).fill("Aim");
  await page.keyboard.press("Enter");
  // The stroke written at 10 is found at 40: the named header takes its room by moving the ink
  // down instead of lying over it.
  await expect.poll(() => hasInk(paper, [400, 40])).toBe(true);
});
