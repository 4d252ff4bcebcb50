/*
 * Follows a link inside a PDF to a named destination and returns by the back button, comparing the
 * position of the line in the window before and after.
 */
import { textPage, writePdf } from "../support/pdf";
import { expect, test } from "../support/workspace";
import { goToPage, middleOf, openPdf } from "./reader";

test("a citation leads to the bibliography and the way back to the line", async ({ page, workspace }) => {
  const pages = Array.from({ length: 40 }, (_none, index) => textPage([`Page ${index + 1} of the paper`]));
  pages[11] = textPage(["As was shown in [7]"], {
    links: [{ rect: [72, 715, 180, 732], to: { name: "cite.7" } }],
  });
  // Index 38 is page 39, where the destination's top of 312 lies just above the cited work at 300.
  pages[38] = {
    lines: [
      { text: "[1] The oldest work", x: 72, y: 700 },
      { text: "[7] The work that was cited", x: 72, y: 300 },
    ],
  };
  const file = writePdf(pages, { names: { "cite.7": { page: 39, top: 312 } } });
  const view = await openPdf(page, workspace, "paper.pdf", file);
  await goToPage(page, 12);
  const line = view.getByText("As was shown in [7]");
  const before = await middleOf(line);

  await view.getByRole("link", { name: "Go to page 39" }).click();
  const work = view.getByText("[7] The work that was cited");
  await expect(work).toBeInViewport();
  // At the top of page 39 the work would stand some 600 pixels further down, so this proves that
  // the destination's height counts.
  expect((await middleOf(work)).y).toBeLessThan(200);

  await page.getByRole("button", { name: "Back to page 12" }).click();
  expect(await middleOf(line)).toEqual(before);
  await expect(page.getByRole("button", { name: /^Back to/ })).toBeHidden();
});
