/*
 * Scrolls through a long PDF from end to end and compares the JavaScript heap before and after. A
 * first round trip fills whatever is kept on purpose, and only the second one is measured.
 */
import { textPage, writePdf } from "../support/pdf";
import { expect, test } from "../support/workspace";
import { openPdf, pageBox } from "./reader";

const PAGES = 1000;

test("a thousand pages go by and leave no trace in memory", async ({ page, workspace }) => {
  const lines = Array.from({ length: 40 }, (_none, row) => `Line ${row} of a page that nobody stops at`);
  const file = writePdf(Array.from({ length: PAGES }, () => textPage(lines)));
  const view = await openPdf(page, workspace, "book.pdf", file);
  await expect(pageBox(page, 1)).not.toHaveAttribute("aria-busy");
  const session = await page.context().newCDPSession(page);
  // Garbage is collected first, so that only what is still reachable counts; the result is in
  // megabytes.
  const used = async (): Promise<number> => {
    await session.send("HeapProfiler.collectGarbage");
    const { usedSize } = await session.send("Runtime.getHeapUsage");
    return usedSize / 1e6;
  };
  // What is kept for searching has to be there before it is counted.
  await view.press("Control+f");
  await page.keyboard.type("nowhere");
  await expect(page.getByRole("search").getByRole("status")).toHaveText("0/0", { timeout: 30_000 });
  await page.keyboard.press("Escape");
  const scroll = (to: number): Promise<void> =>
    view.evaluate(async (scroller, to) => {
      // A step is a fiftieth of the whole height, here about 20 pages, with the sign giving the
      // direction. Waiting for a frame after each step lets the reader react to the pages passing
      // by.
      const step = (scroller.scrollHeight / 50) * Math.sign(to - scroller.scrollTop);
      while (Math.abs(to - scroller.scrollTop) > Math.abs(step)) {
        scroller.scrollTop += step;
        await new Promise(requestAnimationFrame);
      }
      // The loop ends within one step of the goal, and this covers the rest without overshooting.
      scroller.scrollTop = to;
    }, to);
  const end = await view.evaluate((scroller) => scroller.scrollHeight - scroller.clientHeight);

  await scroll(end);
  await expect(pageBox(page, PAGES)).not.toHaveAttribute("aria-busy");
  await scroll(0);
  await expect(pageBox(page, 1)).not.toHaveAttribute("aria-busy");
  const before = await used();
  await scroll(end);
  await scroll(0);
  await expect(pageBox(page, 1)).not.toHaveAttribute("aria-busy");
  // Canvases may be released a little later, hence the polling.
  await expect.poll(() => view.locator("canvas").count()).toBeLessThanOrEqual(10);
  await expect.poll(async () => (await used()) - before).toBeLessThan(5);
});
