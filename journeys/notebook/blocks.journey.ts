/*
 * Checks the blocks of a canvas notebook from the page to the saved file and the exported PDF.
 * Tests put in text, tables, pictures and code by menu, drop or clipboard, then read the objects
 * back from disk. For the PDF, flat patches of pure colour stand in for the content: a page is
 * turned into pixels and its colours are counted, so a lost block shows as a missing colour. The
 * export helper has to run before the colour count, which reads the "out.pdf" it leaves in the
 * workspace.
 */
import type { Page } from "@playwright/test";
import { execFile } from "node:child_process";
import { readFile } from "node:fs/promises";
import path from "node:path";
import { promisify } from "node:util";
import { expect, test, type Workspace } from "../support/workspace";
import { object, openNotebook, Pen, readNotebook, type NotebookFile } from "../canvas/notebook";

/**
 * The promise rejects when the program cannot start or ends with an error code, so a failed
 * conversion fails the test by itself.
 */
const run = promisify(execFile);

/**
 * Red, green and blue are packed into one number of three bytes, the same form in which the pixels
 * are read from the picture.
 */
const RED = 0xff0000;
const GREEN = 0x00ff00;
const BLUE = 0x0000ff;
const MAGENTA = 0xff00ff;
/** Numbers in a code cell. */
const ORANGE = 0xd19a66;
/**
 * The paper. It is left out of the counts, so the map holds what was printed on it.
 */
const WHITE = 0xffffff;

test("typed text, a table, a dropped picture and a run's figure stand on the page and in its PDF", async ({
  page,
  workspace,
}) => {
  // Stands below everything that is inserted. It is the neighbour that a growing cell must push
  // down, and the point from which the drop is measured.
  const below = object("below", "paragraph", { y: 700, width: 420 }, { text: "What follows" });
  await openNotebook(page, workspace, { objects: [below] });

  await insert(page, "Plain Text");
  await page.keyboard.press("Control+a");
  // The rule is a solid box in pure red, 4em by 1em, which gives pixels to count in the PDF where
  // thin letters would give few. The table gets a green one in the same way.
  await page.keyboard.insertText("✅ The flux is $\\textcolor{#ff0000}{\\rule{4em}{1em}} = -k \\nabla T$.");
  await page.getByRole("button", { name: "Done" }).click();

  await insert(page, "Table");
  // Tab after "Use", the third title, has to go on to the first cell of the next row, which the
  // check below confirms.
  for (const title of ["Material", "Flux", "Use"]) {
    await page.keyboard.type(title);
    await page.keyboard.press("Tab");
  }
  await expect(page.getByRole("textbox", { name: "Row 2, column 1" })).toBeFocused();
  await page.keyboard.insertText("$\\textcolor{#00ff00}{\\rule{4em}{1em}}$");
  await page.getByRole("button", { name: "Done" }).click();

  await dropPicture(page, "#ff00ff");
  await expect(page.getByRole("img", { name: "Canvas Image" })).toBeVisible();

  await insert(page, "Code");
  await expect(page.getByRole("textbox", { name: "Code" })).toBeFocused();
  await page.keyboard.press("Control+a");
  // Gives three kinds of output: the printed "flux 42", a warning and a figure with a thick blue
  // line. The numbers in the code itself bring the orange into the PDF.
  await page.keyboard.insertText(
    "import warnings, matplotlib.pyplot as plt\nprint('flux', 6 * 7)\nwarnings.warn('steep')\nplt.plot([1, 4], color='#0000ff', linewidth=9)",
  );
  // A block's buttons work with every tool.
  await page.getByRole("button", { name: "Stylus Pen Drawing" }).click();
  await page.getByRole("button", { name: "Run", exact: true }).click();
  await expect(page.getByText("flux 42")).toBeVisible();
  await expect(page.getByText(/UserWarning: steep/)).toBeVisible();
  await expect(page.getByRole("img", { name: "Generated Plot 1" })).toBeVisible();

  // Nothing covers anything once the cell has grown.
  await expect
    .poll(async () => {
      // The file is read again on each try, because the cell's new height and the place of the
      // block below are saved some time after the run. While one of them is missing the answer is
      // null, which does not meet the bound.
      const objects = (await readNotebook(workspace)).objects.toSorted((a, b) => a.y - b.y);
      const cell = objects.find((object) => object.type === "code_cell");
      const next = objects.find((object) => object.id === "below");
      return cell && next ? next.y - (cell.y + cell.height) : null;
    })
    .toBeGreaterThanOrEqual(0);

  expect(await exportPdf(page, workspace)).toBe(1);
  const colours = await coloursOnPage(workspace, 1);
  // The colour in hex is the message, so a failure names the block that is missing.
  for (const colour of [RED, GREEN, BLUE, MAGENTA, ORANGE])
    expect(colours.get(colour) ?? 0, colour.toString(16)).toBeGreaterThan(20);
});

test("a notebook of a hundred screens comes out whole, the last page too", async ({ page, workspace }) => {
  // The two blocks stand at y 40 and y 90,000 with nothing between them, so the first and the last
  // page have one colour each to show.
  const place = (y: number): object => ({ y, width: 620, height: 80 });
  await openNotebook(page, workspace, {
    objects: [
      object("first", "paragraph", place(40), { text: "$\\textcolor{#ff0000}{\\rule{9em}{2em}}$" }),
      object("last", "paragraph", place(90_000), { text: "$\\textcolor{#0000ff}{\\rule{9em}{2em}}$" }),
    ],
  });
  const pages = await exportPdf(page, workspace);
  expect(pages).toBeGreaterThan(80);
  expect((await coloursOnPage(workspace, 1)).get(RED)).toBeGreaterThan(200);
  // The number of pages is also the number of the last one, so a blank page at the end would fail
  // here.
  expect((await coloursOnPage(workspace, pages)).get(BLUE)).toBeGreaterThan(200);
});

test("closing the editor of a long text leaves its end where it was", async ({ page, workspace }) => {
  // The blank lines make thirty paragraphs, enough to scroll.
  const text = Array.from({ length: 30 }, (_, line) => `Line ${line}`).join("\n\n");
  const paper = await openNotebook(page, workspace, { objects: [object("long", "paragraph", {}, { text })] });
  await page.getByRole("button", { name: /^Select/ }).click();
  await paper.getByText("Line 3", { exact: true }).click();
  await page.getByRole("button", { name: "Edit", exact: true }).click();
  await page.getByRole("button", { name: "Done" }).click();
  // The place is looked at after the editor has gone, since its closing is what could make the
  // page jump.
  await expect(paper.getByRole("textbox")).toHaveCount(0);
  await expect(paper.getByText("Line 20")).toBeInViewport();
});

test("blocks and ink are copied from one notebook to another, and cut", async ({ page, workspace }) => {
  await workspace.write("Other.rnb", JSON.stringify({ id: "nb_other", title: "Other", objects: [] }));
  // Points count from the object's own corner: with x 0 and y 300 the stroke runs from (60, 300)
  // to (160, 330) on the page.
  const points = [
    [60, 0],
    [160, 30],
  ];
  const paper = await openNotebook(page, workspace, {
    objects: [
      object("text", "paragraph", { y: 120 }, { text: "Taken along" }),
      object("ink", "sketch", { x: 0, y: 300, width: 160, height: 30 }, { points }),
    ],
  });
  await page.getByRole("button", { name: /^Lasso/ }).click();
  const pen = await Pen.on(page, paper);
  // The loop spans y 80 to 600 and so takes in the text at 120 and the ink at 300. It ends just
  // short of its start.
  await pen.write([20, 80], [600, 80], [600, 600], [20, 600], [20, 90]);
  await expect(page.getByText("2 Selected")).toBeVisible();
  await page.keyboard.press("Control+x");
  await expect(paper.getByText("Taken along")).toHaveCount(0);
  await expect(paper.locator("polygon")).toHaveCount(0);

  await page.getByRole("treeitem", { name: "Other.rnb" }).click();
  const other = page.getByRole("tabpanel", { name: "Other.rnb" });
  // Puts the focus into the other notebook, so that the paste goes there.
  await other.getByRole("application").click({ position: { x: 500, y: 500 } });
  await page.keyboard.press("Control+v");
  await expect(other.getByText("Taken along")).toBeVisible();
  await expect
    .poll(async () => {
      const { objects } = JSON.parse(await workspace.read("Other.rnb")) as NotebookFile;
      // Heights are taken from the first object, since the paste may put the group anywhere. The
      // ink stood at 300 and the text at 120, so 180 must remain between them.
      return objects.map(({ type, y }) => [type, y - (objects[0]?.y ?? 0)]);
    })
    .toEqual([
      ["paragraph", 0],
      ["sketch", 180],
    ]);
  await expect.poll(async () => (await readNotebook(workspace)).objects).toEqual([]);
});

test("text and a spreadsheet's cells from other programs become blocks", async ({ page, workspace }) => {
  const paper = await openNotebook(page, workspace);
  // Goes through the real clipboard and the real key, so the app meets the text as it would from
  // another program.
  const paste = async (text: string) => {
    await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
    await page.keyboard.press("Control+v");
  };
  await paper.click({ position: { x: 500, y: 500 } });
  await paste("Heat flows as $-k \\nabla T$");
  await expect(paper.getByText("Heat flows as")).toBeVisible();
  await expect(paper.locator("math")).toHaveCount(1);
  // Tabs between cells and a line end after the last row are how spreadsheets copy. The first row
  // becomes the header.
  await paste("Metal\tk\r\nCopper\t401\r\n");
  await expect(paper.getByRole("columnheader", { name: "Metal" })).toBeVisible();
  // Into a table that is being edited they go from cell to cell.
  await page.getByRole("button", { name: "Edit", exact: true }).click();
  await page.getByRole("textbox", { name: "Row 2, column 1" }).click();
  // Pasted at row 2, column 1, Silver and 429 take the places of Copper and 401, and Gold and 318
  // need a row that is not there yet.
  await paste("Silver\t429\nGold\t318\n");
  await page.getByRole("button", { name: "Done" }).click();
  // Header cells have another role and are not counted. Exactly four cells also means that the
  // last line end made no empty row.
  await expect(paper.getByRole("cell")).toHaveText(["Silver", "429", "Gold", "318"]);
});

/**
 * The exact name keeps a short one such as "Code" from matching a longer entry of the menu.
 */
async function insert(page: Page, name: string): Promise<void> {
  await page.getByRole("button", { name: "Insert" }).click();
  await page.getByRole("menuitem", { name, exact: true }).click();
}

/** As from the system's file manager. */
async function dropPicture(page: Page, colour: string): Promise<void> {
  const title = await page.getByText("What follows").boundingBox();
  // Measured from the text block, 640 to the right and 300 up, so the point moves along with the
  // page's layout.
  const at = { clientX: (title?.x ?? 0) + 640, clientY: (title?.y ?? 0) - 300 };
  // A DataTransfer cannot be sent out of the page as data. The handle leaves it there and is given
  // back with the event.
  const transfer = await page.evaluateHandle(async (fill) => {
    const canvas = new OffscreenCanvas(300, 200);
    const context = canvas.getContext("2d");
    if (context) context.fillStyle = fill;
    context?.fillRect(0, 0, 300, 200);
    const data = new DataTransfer();
    data.items.add(new File([await canvas.convertToBlob()], "flat.png", { type: "image/png" }));
    return data;
  }, colour);
  await page.getByText("What follows").dispatchEvent("drop", { dataTransfer: transfer, ...at });
}

/** Exports the notebook to "out.pdf". Answers how many pages it says to have written. */
async function exportPdf(page: Page, workspace: Workspace): Promise<number> {
  await page.getByRole("button", { name: "Export" }).click();
  await page.getByRole("menuitem", { name: "PDF", exact: true }).click();
  const target = page.getByRole("textbox", { name: "Path" });
  // The box for the path may take a while to appear, hence the longer time limit.
  await target.fill(path.join(workspace.folder, "out.pdf"), { timeout: 30_000 });
  await page.keyboard.press("Enter");
  const status = await page.getByText(/^Exported \d+ pages? to /).textContent();
  // "Exported 12 pages to" gives 12. Without a number the result is NaN, which fails the
  // comparisons in the tests.
  return Number(/\d+/.exec(status ?? "")?.[0]);
}

/** How many pixels of each colour a page of "out.pdf" has. */
async function coloursOnPage({ folder }: Workspace, page: number): Promise<Map<number, number>> {
  // "-f" chooses the page. "-singlefile" stops after it and adds no page number to the name, so
  // the file is exactly the given name with ".ppm".
  const only = ["-singlefile", "-f", String(page)];
  const picture = path.join(folder, `page-${page}`);
  // The resolution decides how many pixels a patch has, so the bounds in the tests hang on it.
  await run("pdftoppm", ["-r", "200", ...only, path.join(folder, "out.pdf"), picture]);
  return coloursOf(await readFile(`${picture}.ppm`));
}

function coloursOf(picture: Buffer): Map<number, number> {
  const counts = new Map<number, number>();
  // The header is three lines of text.
  let start = 0;
  // For "P6", "300 200" and "255" the start moves to 3, 11 and 15, the first byte of the pixels.
  for (let lines = 0; lines < 3; lines += 1) start = picture.indexOf("\n", start) + 1;
  for (let at = start; at < picture.length; at += 3) {
    // Three bytes are one pixel: FF 00 FF is read as 0xff00ff. Blended pixels at edges count as
    // colours of their own, so just the flat inside of a patch adds to the pure colour.
    const colour = picture.readUIntBE(at, 3);
    if (colour !== WHITE) counts.set(colour, (counts.get(colour) ?? 0) + 1);
  }
  return counts;
}
