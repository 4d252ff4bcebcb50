/*
 * Puts a page 4000 points wide among ordinary ones and checks that the others still lie within the
 * view from left to right.
 */
import type { Locator } from "@playwright/test";
import { textPage, writePdf } from "../support/pdf";
import { expect, test } from "../support/workspace";
import { goToPage, openPdf, pageBox } from "./reader";

test("a very wide page does not push the others out of the view", async ({ page, workspace }) => {
  const names = ["First", "Second", "Wide", "Fourth"];
  const pages = names.map((name) => textPage([name], name === "Wide" ? { width: 4000 } : {}));
  const view = await openPdf(page, workspace, "thesis.pdf", writePdf(pages));
  // Only the horizontal edges are compared; a page may well be higher than the view.
  const isWhole = async (box: Locator): Promise<boolean> => {
    const [inner, outer] = [(await box.boundingBox())!, (await view.boundingBox())!];
    return inner.x >= outer.x && inner.x + inner.width <= outer.x + outer.width;
  };
  // Until it is measured, the wide page is taken for one like the first.
  await expect.poll(async () => (await pageBox(page, 3).boundingBox())?.width).toBe(5000);
  expect(await isWhole(pageBox(page, 1))).toBe(true);

  // From the far left, going to page 4 has to bring it into view sideways too.
  await view.evaluate((scroller) => scroller.scrollTo({ left: 0 }));
  await goToPage(page, 4);
  expect(await isWhole(pageBox(page, 4))).toBe(true);
});
