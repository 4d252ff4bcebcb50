/*
 * Measures a large Jupyter notebook: opening it, scrolling it from end to end, changing and saving
 * it, and typing in one of its cells. A notebook of three cells goes first and gives the baselines
 * for opening and typing, while idle spells give those for scrolling and saving. Opening is timed
 * by the page's own clock, typing by the browser's count of the work it did. The small notebook
 * has to be gone before the large one is opened, as both are recognised by the same text.
 */
import type { Page } from "@playwright/test";
import { openProject, test, type Workspace } from "../journeys/support/workspace";
import { longestHold, median, report } from "./support/figures";
import { largeNotebook } from "./support/largeNotebook";

const CELLS = 300;

async function show(page: Page, workspace: Workspace, ...names: string[]): Promise<void> {
  await openProject(page, workspace);
  for (const name of names) await page.getByRole("treeitem", { name }).waitFor();
}

/** From the click on a file until a cell with this text is laid out, in the page's own time. */
function openingTime(page: Page, name: string, text: string): Promise<number> {
  return page.getByRole("treeitem", { name }).evaluate(async (row, text) => {
    const start = performance.now();
    (row as HTMLElement).click();
    const isThere = (): boolean =>
      [...document.querySelectorAll("[data-cell]")].some((cell) => cell.textContent.includes(text));
    // Looks once per frame. When the cell is there, reading a size forces its layout, so that this
    // is part of the time as well.
    while (!isThere()) await new Promise((resolve) => requestAnimationFrame(resolve));
    document.body.getBoundingClientRect();
    return performance.now() - start;
  }, text);
}

test("a notebook of 300 cells with 100 figures", async ({ page, workspace }) => {
  const text = largeNotebook(CELLS);
  await workspace.write("large.ipynb", text);
  // Three cells are enough to include cell 2, which keyTime types into.
  await workspace.write("small.ipynb", largeNotebook(3));
  await show(page, workspace, "large.ipynb", "small.ipynb");
  const small = await openingTime(page, "small.ipynb", "Step 0");
  // The project is new, so its Python environment is still being made.
  report("A small notebook, before there is a Python: click until it is shown", small);
  await page.waitForTimeout(1000);
  const key = await keyTime(page);
  await page.getByRole("button", { name: "Close tab" }).click();
  // It is saved first, and would be taken for the large one.
  await page.getByRole("region", { name: "Notebook cells" }).waitFor({ state: "detached" });

  // longestHold hands back only the hold, so the opening time leaves the callback through this
  // variable.
  let opening = 0;
  const held = await longestHold(page, async () => {
    opening = await openingTime(page, "large.ipynb", "Step 0");
    // Keeps the watch going for half a second after the first cells are shown, so that a hold from
    // work that follows is caught too.
    await page.waitForTimeout(500);
  });
  report(`Notebook of ${Math.round(text.length / 1e6)} MB: click until it is shown`, opening, {
    baseline: small,
    limit: 1000,
  });
  report("The same: the page is held for", held);

  // What the page is held for with nobody touching it. It is measured again before saving, when
  // the notebook has been scrolled through.
  const idle = await longestHold(page, () => page.waitForTimeout(3000));
  const scrolling = await longestHold(page, () => scrollThrough(page));
  report("The same, scrolled from end to end: the page is held for", scrolling, {
    baseline: idle,
    limit: 50,
  });

  // Cell 2 is typed into next and lies near the top.
  await page.getByRole("region", { name: "Notebook cells" }).evaluate((list) => (list.scrollTop = 0));
  await page.waitForTimeout(500);
  const idleAgain = await longestHold(page, () => page.waitForTimeout(3000));
  const saving = await longestHold(page, async () => {
    await page.getByRole("textbox", { name: "Code of cell 2", exact: true }).press("x");
    await page.getByText("Saved", { exact: true }).waitFor();
  });
  report("The same, changed and saved: the page is held for", saving, { baseline: idleAgain, limit: 50 });
  // The baseline is the same measurement in the notebook of three cells.
  report("A key in one of 300 cells", await keyTime(page), { baseline: key });
});

/** A wheel's way through the whole notebook. */
async function scrollThrough(page: Page): Promise<void> {
  await page.getByRole("region", { name: "Notebook cells" }).evaluate(async (list) => {
    // The position can be a fraction and stop just short of the full height, so without the two
    // pixels the loop might not end. The height is read anew each time, so a list that grows on
    // the way is still followed to its end. A list of 24,000 pixels in a view of 800 takes 97
    // steps.
    while (list.scrollTop + list.clientHeight < list.scrollHeight - 2) {
      list.scrollTop += 240;
      await new Promise((resolve) => requestAnimationFrame(resolve));
    }
  });
}

/** How long a typed letter takes in the first code cell, with everything that follows from it. */
async function keyTime(page: Page): Promise<number> {
  await page.getByRole("textbox", { name: "Code of cell 2", exact: true }).click();
  const times: number[] = [];
  const devtools = await page.context().newCDPSession(page);
  await devtools.send("Performance.enable");
  for (let letter = 0; letter < 40; letter += 1) {
    const before = await busy();
    await page.keyboard.press("x");
    // A timer set in a frame callback runs after that callback, so the work of the frame that
    // shows the letter can be counted.
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve))));
    times.push((await busy()) - before);
  }
  await devtools.detach();
  return median(times);

  // Can be called above although it stands below the return, as function declarations are hoisted.
  // It needs the session, so it works only until that is detached.
  async function busy(): Promise<number> {
    const { metrics } = await devtools.send("Performance.getMetrics");
    return (metrics.find((metric) => metric.name === "TaskDuration")?.value ?? 0) * 1000;
  }
}
