/*
 * Opens files that cannot be shown, or only in part, and checks that the reader gives the reason.
 * Files that fail as a whole are then replaced by a good one, which must appear in the same view
 * without being opened again. Scans and damaged single pages leave the rest of the document in
 * use.
 */
import { textPage, writePdf } from "../support/pdf";
import { expect, test } from "../support/workspace";
import { goToPage, openPdf, pageBox } from "./reader";

const paper = writePdf([textPage(["A paper"])]);

// Each case is a test of its own, with the words that set its message apart from the others.
for (const { what, content, words } of [
  {
    what: "with a password",
    content: writePdf([textPage(["Secret"])], { locked: true }),
    words: "protected with a password",
  },
  { what: "that is damaged", content: Buffer.from("%PDF-1.7\nand then nothing of use"), words: "damaged" },
  { what: "that is a web page", content: Buffer.from("<!doctype html><p>Please log in"), words: "not a PDF" },
  { what: "without content", content: Buffer.alloc(0), words: "empty" },
]) {
  test(`a file ${what} says so, and opens once it was replaced`, async ({ page, workspace }) => {
    const view = await openPdf(page, workspace, "paper.pdf", content);
    await expect(page.getByRole("alert")).toContainText(words);
    await workspace.write("paper.pdf", paper);
    await expect(view.getByText("A paper")).toBeVisible();
    await expect(page.getByRole("alert")).toBeHidden();
  });
}

test("a scan is shown and says that it cannot be searched", async ({ page, workspace }) => {
  // The page has a grey rectangle and no text at all, as a scanned picture would.
  const scan = { drawing: "0.3 g 100 100 300 500 re f" };
  const view = await openPdf(page, workspace, "scan.pdf", writePdf([scan, scan]));
  await expect(pageBox(page, 1)).not.toHaveAttribute("aria-busy");
  await view.press("Control+f");
  await page.keyboard.type("word");
  await expect(page.getByRole("search")).toContainText("A scan has no text to search");
});

test("pages of all sizes and turns are shown, and a damaged one does not take the others along", async ({
  page,
  workspace,
}) => {
  const file = writePdf([
    textPage(["Upright"]),
    { broken: true },
    textPage(["Turned"], { rotate: 90 }),
    textPage(["Small"], { width: 300, height: 200 }),
  ]);
  const view = await openPdf(page, workspace, "mixed.pdf", file);
  // Page 2 may lie outside the window, so it is enough that the message is in the document.
  await expect(view.getByText("Page 2 is damaged and cannot be shown.")).toBeAttached();
  const size = async (number: number) => {
    const box = await pageBox(page, number).boundingBox();
    return [box?.width, box?.height];
  };
  // Turned by 90 degrees, 612 by 792 points become 792 by 612, which at 125% makes 990 by 765
  // pixels. Polling gives the reader time to measure the page.
  await expect.poll(() => size(3)).toEqual([990, 765]);
  expect(await size(4)).toEqual([375, 250]);

  await goToPage(page, 3);
  const text = (await view.getByText("Turned").boundingBox())!;
  // The text layer has to turn with the page: its box is then higher than wide and lies in the
  // right half.
  const box = (await pageBox(page, 3).boundingBox())!;
  // What stood at the top left of the upright page stands at the top right of the turned one.
  expect(text.height).toBeGreaterThan(text.width);
  expect(text.x - box.x).toBeGreaterThan(box.width / 2);
});
