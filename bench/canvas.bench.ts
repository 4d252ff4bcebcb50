/*
 * Draws ink in a notebook of 20,000 strokes and reports time, pen lag, frames and memory against a
 * bare drawing surface that gets the same notebook. The bare surface is measured and closed first,
 * because its figures set the baselines and most limits of the first test. The notebook is then
 * read back to count the points that were kept. A second test compares what one stroke sends from
 * a short and from a long notebook.
 */
import type { Page } from "@playwright/test";
import type { InkStroke } from "../interface/canvas/model/objects";
import { readNotebook } from "../journeys/canvas/notebook";
import { expect, openProject, test } from "../journeys/support/workspace";
import { openBareSurface } from "./support/bareSurface";
import { report } from "./support/figures";
import { inkPage } from "./support/inkPage";
import { write } from "./support/writing";

const STROKES = 20_000;
const POINTS = 40;
const LONGEST_FRAME = 40;

/** What the page holds in memory and on its drawing surfaces, in MB. */
async function memoryOf(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  // Collecting garbage first makes the heap figure count what is still held, not what happens to
  // await collection.
  await session.send("HeapProfiler.collectGarbage");
  const { usedSize } = await session.send("Runtime.getHeapUsage");
  await session.detach();
  const pixels = await page.evaluate(() =>
    [...document.querySelectorAll("canvas")].reduce((sum, { width, height }) => sum + width * height, 0),
  );
  // A canvas pixel takes four bytes, so a canvas of 1000 by 650 adds 2.6 MB to the heap's figure.
  return (usedSize + 4 * pixels) / 1e6;
}

test("a page of 20,000 strokes beside a bare drawing surface", async ({ page, context, workspace }) => {
  const notebook = JSON.stringify(inkPage(STROKES, POINTS));
  const bare = await context.newPage();
  await openBareSurface(bare, workspace.address, notebook);
  // The first opening's time is dropped, so the baseline comes from a surface that has been opened
  // once already.
  const bareShown = await openBareSurface(bare, workspace.address, notebook);
  const area = { x: 300, y: 150, width: 1000, height: 650 };
  await write(bare, area, 2);
  const bareWritten = await write(bare, area, 10);
  const bareMemory = await memoryOf(bare);
  await bare.close();

  await workspace.write("Ink.rnb", notebook);
  await openProject(page, workspace);
  // Taken before the notebook is opened, so that subtracting it later leaves what the notebook
  // itself adds.
  const empty = await memoryOf(page);
  const file = page.getByRole("treeitem", { name: "Ink.rnb" });
  await file.evaluate((row) =>
    row.addEventListener("click", () => {
      // The clock starts inside the page, on the click event, so the way from the test to the
      // browser is not counted.
      const start = performance.now();
      const look = (): void => {
        const ink = document.querySelector("[data-ink]");
        // Looks again in each frame until a canvas exists and the ink is no longer busy. The timer
        // then puts the end after that frame's own work.
        if (!ink?.querySelector("canvas") || ink.ariaBusy === "true") requestAnimationFrame(look);
        else setTimeout(() => Object.assign(globalThis, { shownAfter: performance.now() - start }));
      };
      look();
    }),
  );
  await file.click();
  const shown = await page.waitForFunction(
    () => (globalThis as unknown as { shownAfter?: number }).shownAfter,
  );
  report("page shown", (await shown.jsonValue()) ?? 0, { baseline: bareShown, limit: 2 * bareShown });
  await write(page, area, 2);
  const written = await write(page, area, 10);
  report("ink trails the pen by", written.trail, {
    baseline: bareWritten.trail,
    limit: 1.25 * bareWritten.trail,
  });
  report("longest frame", written.longestFrame, { baseline: bareWritten.longestFrame, limit: LONGEST_FRAME });
  report("memory", (await memoryOf(page)) - empty, {
    unit: "MB",
    baseline: bareMemory,
    limit: 2 * bareMemory,
  });

  // Two strokes to warm up and ten measured ones join the 20,000, so saving is over at 20,012.
  await expect.poll(async () => (await readNotebook(workspace)).objects.length).toBe(STROKES + 12);
  // The last ten objects are the measured strokes; the two before them are not in written.samples
  // either.
  const kept = (await readNotebook(workspace)).objects
    .slice(-10)
    .reduce((sum, object) => sum + (object as InkStroke).content.points.length, 0);
  report("samples lost", written.samples - kept, { unit: "", baseline: written.samples, limit: 0 });
});

test("a stroke costs a save of its own size", async ({ page, workspace }) => {
  const frames: string[] = [];
  page.on("websocket", (socket) => socket.on("framesent", ({ payload }) => frames.push(String(payload))));
  await workspace.write("Short.rnb", JSON.stringify(inkPage(20, POINTS)));
  // The id comes after the spread, so it replaces the one from inkPage.
  await workspace.write("Long.rnb", JSON.stringify({ ...inkPage(STROKES, POINTS), id: "nb_long" }));
  await openProject(page, workspace);
  const sizes: number[] = [];
  for (const name of ["Short.rnb", "Long.rnb"]) {
    await page.getByRole("treeitem", { name }).click();
    const pane = page.getByRole("tabpanel", { name });
    await expect(pane.getByText("Autosaving")).toBeVisible();
    // Emptied once the notebook is open, so that only what the stroke sends is counted.
    frames.length = 0;
    await write(page, { x: 300, y: 150, width: 1000, height: 650 }, 1);
    await expect(pane.getByText(/^Saved \d/)).toBeVisible();
    sizes.push(frames.filter((frame) => frame.includes("notebookSave")).join("").length / 1000);
  }
  const [short = 0, long = 0] = sizes;
  report("sent for a stroke", long, { unit: "kB", baseline: short, limit: 1.1 * short });
});
