/*
 * Reads PDFs of many pages as a user would: searching, jumping, zooming, changing tabs and
 * copying. Positions are taken from the line of text itself, so a test notices when the view moves
 * although the page number stays right. The copying tests go through the real clipboard and
 * compare its text with the lines the PDF was built from.
 */
import { textPage, writePdf } from "../support/pdf";
import { expect, test } from "../support/workspace";
import { goToPage, middleOf, openPdf, pageBox } from "./reader";

test("a long book is searched, read and zoomed without losing the place", async ({ page, workspace }) => {
  // Index 249 is page 250, the only one with the searched phrase. The phrase is broken over two
  // lines, so the search has to join them and ignore case to find it.
  const pages = Array.from({ length: 500 }, (_none, index) =>
    textPage([
      `Chapter text of page ${index + 1}`,
      ...Array.from({ length: 30 }, (_nothing, row) => `${index + 1}.${row} and so on`),
      ...(index === 249 ? ["it ends with a boundary", "condition on the last line"] : []),
    ]),
  );
  await workspace.write("notes.pdf", writePdf([textPage(["Other notes"])]));
  const view = await openPdf(page, workspace, "book.pdf", writePdf(pages));
  await expect(pageBox(page, 1)).not.toHaveAttribute("aria-busy");

  await view.press("Control+f");
  await page.keyboard.type("Boundary Condition");
  await expect(page.getByRole("search").getByRole("status")).toHaveText("1/1");
  // One match has two marks here, one for each line it touches.
  await expect(view.locator("mark")).toHaveText(["boundary", "condition"]);
  await expect(view.locator("mark").first()).toBeInViewport();
  await page.keyboard.press("Escape");
  await expect(view.locator("mark")).toHaveCount(0);

  await goToPage(page, 412);
  const line = view.getByText("412.20 and so on");
  // Zooms with the pointer on the line and answers how far the line has moved away from the
  // pointer. The button with the new percentage is awaited first, as the line would otherwise be
  // measured before the zoom has taken effect.
  const zoomAtLine = async (zoom: string) => {
    const pointer = await middleOf(line);
    await page.mouse.move(pointer.x, pointer.y);
    await page.keyboard.down("Control");
    // Four turns enlarge by about 1.54, so 125% becomes 193% and the next call leads to 297%.
    for (let turn = 0; turn < 4; turn += 1) await page.mouse.wheel(0, -60);
    await page.keyboard.up("Control");
    await expect(page.getByRole("button", { name: zoom })).toBeVisible();
    const now = await middleOf(line);
    return { x: Math.abs(now.x - pointer.x), y: Math.abs(now.y - pointer.y) };
  };
  // A page that fits into the view stays in its middle, so at first only the height can be kept.
  expect((await zoomAtLine("193%")).y).toBeLessThan(2);
  // The page is now wide enough to be moved sideways as well, so the distance counts in both
  // directions.
  const moved = await zoomAtLine("297%");
  expect(Math.hypot(moved.x, moved.y)).toBeLessThan(3);
  const before = await middleOf(line);

  await page.getByRole("treeitem", { name: "notes.pdf" }).click();
  await expect(page.getByText("Other notes")).toBeVisible();
  await page.getByRole("tab", { name: "book.pdf" }).click();
  // The other tab must not cost the place: the line has to stand exactly where it was, not just on
  // the same page.
  expect(await middleOf(line)).toEqual(before);
  await expect(page.getByRole("button", { name: "297%" })).toBeVisible();
});

test("text is selected across lines and copied", async ({ page, workspace }) => {
  const view = await openPdf(
    page,
    workspace,
    "paper.pdf",
    writePdf([textPage(["The first line", "The second line", "The third line"])]),
  );
  const [first, second] = [view.getByText("The first line"), view.getByText("The second line")];
  const [from, to] = [await first.boundingBox(), await second.boundingBox()];
  await page.mouse.move(from!.x + 1, from!.y + from!.height / 2);
  await page.mouse.down();
  // The pointer moves in steps, so that the page sees a drag and not a single jump.
  await page.mouse.move(from!.x + 300, from!.y + from!.height / 2, { steps: 4 });
  // Beyond the end of the second line, where the page is empty.
  await page.mouse.move(to!.x + to!.width + 200, to!.y + to!.height / 2, { steps: 4 });
  await page.mouse.up();
  await page.keyboard.press("Control+c");
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  expect(copied.trim()).toBe("The first line\nThe second line");
});

test("a selection over many pages is copied whole, also where its pages are no longer drawn", async ({
  page,
  workspace,
}) => {
  const lines = Array.from({ length: 60 }, (_none, index) => `Words of page ${index + 1}`);
  const view = await openPdf(page, workspace, "book.pdf", writePdf(lines.map((line) => textPage([line]))));
  const copied = async (): Promise<string[]> => {
    await page.keyboard.press("Control+c");
    return (await page.evaluate(() => navigator.clipboard.readText())).split("\n");
  };
  // By scrolling: the field for the page number would take the selection away.
  const scrollTo = async (number: number): Promise<void> => {
    // All pages are equally high, so page 50 begins at about 49/60 of the scrolled height.
    await view.evaluate(
      (pages, share) => {
        pages.scrollTop = share * pages.scrollHeight;
      },
      (number - 1) / lines.length,
    );
    await expect(view.getByText(`Words of page ${number}`, { exact: true })).toBeVisible();
  };
  await expect(view.getByText("Words of page 1", { exact: true })).toBeVisible();
  await scrollTo(3);
  // One pixel from the left edge puts the cursor before the first letter; the click with Shift
  // near the right edge of page 50 puts the end behind the last.
  await view.getByText("Words of page 3", { exact: true }).click({ position: { x: 1, y: 5 } });
  await scrollTo(50);
  const last = view.getByText("Words of page 50", { exact: true });
  const { width } = (await last.boundingBox())!;
  await last.click({ position: { x: width - 1, y: 5 }, modifiers: ["Shift"] });
  // Indexes 2 to 49 are pages 3 to 50, both ends included.
  expect(await copied()).toEqual(lines.slice(2, 50));
  // Page 20 is far from both ends of the selection, yet the copied text must be the same.
  await scrollTo(20);
  expect(await copied()).toEqual(lines.slice(2, 50));

  await page.keyboard.press("Control+a");
  expect(await copied()).toEqual(lines);
});
