/*
 * Times letters typed into an open block, first in a notebook of 20 blocks and then in one of
 * 2,000, and prints the second figure against the first. Both go through the same helper in the
 * same page, so only the notebook differs. A missed limit is marked in the printed line and does
 * not fail the test.
 */
import type { Locator, Page } from "@playwright/test";
import { object, openNotebook } from "../journeys/canvas/notebook";
import type { CanvasObject } from "../bridge/notebooks";
import { test } from "../journeys/support/workspace";
import { median, report } from "./support/figures";

const LETTERS = 60;

test("typing in a block holds the page no longer in a long notebook", async ({ page, workspace }) => {
  await workspace.write("Long.rnb", JSON.stringify({ id: "nb_long", title: "Long", objects: blocks(2000) }));
  await openNotebook(page, workspace, { objects: blocks(20) });
  const short = await typingTime(page, page.getByRole("tabpanel", { name: "Ink.rnb" }));
  await page.getByRole("treeitem", { name: "Long.rnb" }).click();
  const long = await typingTime(page, page.getByRole("tabpanel", { name: "Long.rnb" }));
  // The larger allowance counts: 2 ms allows 3, and 8 ms allows 10. Below 4 ms the fixed
  // millisecond decides, so that small jitter is no miss.
  report("A letter typed among 2,000 blocks", long, {
    baseline: short,
    limit: Math.max(1.25 * short, short + 1),
  });
});

/** Two columns of text; the first block is open in its editor. */
function blocks(count: number): CanvasObject[] {
  return Array.from({ length: count }, (_, index) => {
    const place = { x: 40 + (index % 2) * 500, y: 40 + Math.floor(index / 2) * 160, isEditing: index === 0 };
    return object(`p${index}`, "paragraph", place, { text: `## Block ${index}\n\nSome $x^2$ and **more**.` });
  });
}

/** How long the page takes for one letter, until it has drawn it. */
async function typingTime(page: Page, notebook: Locator): Promise<number> {
  // The click puts the caret into the editor; execCommand inserts wherever the focus is.
  await notebook.getByRole("textbox", { name: "Text" }).click();
  const times = await page.evaluate(async (letters) => {
    const measured: number[] = [];
    for (let letter = 0; letter < letters; letter += 1) {
      const start = performance.now();
      // Every tenth letter is a space, so the text grows in words of nine letters.
      document.execCommand("insertText", false, letter % 10 === 9 ? " " : "a");
      // Forces the layout that the next frame would need.
      document.body.getBoundingClientRect();
      measured.push(performance.now() - start);
      // The pause lies outside the measured time and lets postponed work finish before the next
      // letter.
      await new Promise((resolve) => setTimeout(resolve, 40));
    }
    return measured;
  }, LETTERS);
  return median(times);
}
