import type { Page } from "@playwright/test";
import { openFile } from "../journeys/code/editor";
import { openProject, test } from "../journeys/support/workspace";
import { openBareEditor } from "./support/bareEditor";
import { report } from "./support/figures";

const ROUNDS = 12;
const KEYS = 30;

const LINES = Array.from({ length: 10_000 }, (_, index) => {
  if (index % 10 === 0) return `def step_${index}(value, other=None):`;
  return index % 10 === 9 ? "" : `    result_${index} = value * ${index} + len("text")  # note`;
}).join("\n");

test("a key in a file of 10,000 lines costs what the bare editor component takes", async ({
  page,
  browser,
  workspace,
}) => {
  await workspace.write("long.py", LINES);
  await openProject(page, workspace);
  await openFile(page, "long.py");
  await page.getByText("pyright").waitFor();
  const bare = await browser.newPage({ viewport: page.viewportSize() });
  await openBareEditor(bare, LINES);
  for (const each of [page, bare]) {
    for (let line = 0; line < 20; line += 1) await each.keyboard.press("ArrowDown");
    await each.keyboard.press("End");
  }
  // The services have read the file by then.
  await page.waitForTimeout(5000);

  // In turns, and of the times the quicker quarter: whatever else the computer does only adds to them.
  const ours: number[] = [];
  const theirs: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    ours.push(...(await keyTimes(page)));
    theirs.push(...(await keyTimes(bare)));
  }
  const baseline = quarterOf(theirs);
  report("A key in 10,000 lines of Python", quarterOf(ours), { baseline, limit: 1.15 * baseline });
});

function quarterOf(times: number[]): number {
  return times.toSorted((a, b) => a - b)[Math.floor(times.length / 4)]!;
}

/** How long the page takes for each letter, typed or deleted, until it is laid out. */
async function keyTimes(page: Page): Promise<number[]> {
  await page.bringToFront();
  return page.evaluate(async (keys) => {
    const measured: number[] = [];
    for (let key = 0; key < keys; key += 1) {
      const start = performance.now();
      document.execCommand(key % 2 === 0 ? "insertText" : "delete", false, "x");
      // The editor reads what changed in a microtask; then the layout that the next frame would need.
      await Promise.resolve();
      document.body.getBoundingClientRect();
      measured.push(performance.now() - start);
      await new Promise((resolve) => setTimeout(resolve, 30));
    }
    return measured;
  }, KEYS);
}
