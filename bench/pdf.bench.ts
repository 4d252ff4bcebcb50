/*
 * Runs the same course through a book of 1,000 pages in two PDF viewers, the application's own and
 * a plain engine viewer, and reports the first against the second. A Reader hides how each viewer
 * is driven, so that one measuring function serves both. A script put into the page before it
 * loads watches the pages being drawn and supplies the times. The course runs three times for each
 * viewer, each time with a new server and browser context, and the median of each figure counts.
 */
import type { Browser, Page } from "@playwright/test";
import { expect, openProject, startWorkspace, test } from "../journeys/support/workspace";
import { writeBook } from "./support/book";
import { serveEngineViewer } from "./support/engineViewer";
import { median, report } from "./support/figures";
import { watchPages } from "./support/watchPages";

const PAGES = 1000;
const WORD = "zyzzyva";
const RUNS = 3;
/** After this a document has been open for a while. */
const A_WHILE = 6000;

/**
 * What the watcher returns for scrolling and memory is spread into this, so its names have to
 * match these keys.
 */
interface Figures {
  open: number;
  jump: number;
  findAtOnce: number;
  findLater: number;
  blankFrames: number;
  lastPage: number;
  canvases: number;
  megapixels: number;
}

/** How one of the two viewers is driven. */
interface Reader {
  /**
   * The selector of a page's box. It tells the watcher what to look at, and measure whether a
   * document is already open.
   */
  pageBoxes: string;
  start(page: Page): Promise<void>;
  open(page: Page): Promise<void>;
  goTo(page: Page, number: number): Promise<void>;
  find(page: Page): Promise<void>;
  stop(): Promise<void> | void;
}

test("a book of a thousand pages", async ({ browser }) => {
  const book = writeBook(PAGES, WORD, 900);
  const own = await measureAll(browser, () => ownReader(book));
  const baseline = await measureAll(browser, () => engineReader(book));
  // The limit is a share of the engine's figure: with 400 ms there and a share of 0.5, the own
  // viewer may take 200 ms.
  const compare = (name: string, key: keyof Figures, share = 1, unit?: string): void =>
    report(`PDF: ${name}`, own[key], { unit, baseline: baseline[key], limit: baseline[key] * share });
  compare("click until page 1 is shown", "open");
  compare("jump to a far page", "jump");
  compare("a word on page 900, right after opening", "findAtOnce", 0.5);
  // Has a fixed limit of 200 and not a share of the engine's time.
  report("PDF: the same after a while", own.findLater, { baseline: baseline.findLater, limit: 200 });
  compare("frames with blank paper while scrolling 50 pages", "blankFrames", 0.5, "%");
  compare("the last page is shown after", "lastPage");
  compare("drawn pages in memory", "canvases", 1, "pages");
  compare("their size", "megapixels", 1, "Mpx");
});

async function ownReader(book: Buffer): Promise<Reader> {
  const workspace = await startWorkspace();
  await workspace.write("book.pdf", book);
  return {
    pageBoxes: ".pdf-page",
    async start(page) {
      await page.goto(workspace.address);
      const files = page.getByRole("tree", { name: "Files" });
      // A visit may land in an open project or on the projects home. Waiting for either one keeps
      // the check below from looking at a page that shows neither yet.
      await expect(files.or(page.getByRole("button", { name: "New project" })).first()).toBeVisible();
      // measure starts a reader twice, and the second visit may find the project still open.
      if (!(await files.isVisible())) await openProject(page, workspace);
      await expect(page.getByRole("treeitem", { name: "book.pdf" })).toBeVisible();
    },
    open: (page) => page.getByRole("treeitem", { name: "book.pdf" }).click(),
    async goTo(page, number) {
      const box = page.getByRole("textbox", { name: "Page number" });
      await box.fill(String(number));
      await box.press("Enter");
    },
    async find(page) {
      await page.getByRole("region", { name: "Pages of" }).press("Control+f");
      await page.getByRole("textbox", { name: "Find in document" }).fill(WORD);
    },
    stop: workspace.stop,
  };
}

async function engineReader(book: Buffer): Promise<Reader> {
  const { address, stop } = await serveEngineViewer(book);
  return {
    pageBoxes: ".pdfViewer .page",
    async start(page) {
      await page.goto(address);
    },
    open: (page) => page.getByRole("button", { name: "Open" }).click(),
    async goTo(page, number) {
      const box = page.getByRole("textbox", { name: "Page" });
      await box.fill(String(number));
      await box.press("Enter");
    },
    find: (page) => page.getByRole("textbox", { name: "Find" }).fill(WORD),
    stop,
  };
}

/** Each run gets a reader of its own: one that was used before opens the book again by itself. */
async function measureAll(browser: Browser, start: () => Promise<Reader>): Promise<Figures> {
  const runs: Figures[] = [];
  for (let run = 0; run < RUNS; run += 1) {
    const reader = await start();
    const context = await browser.newContext({ viewport: { width: 1440, height: 900 } });
    runs.push(await measure(await context.newPage(), reader));
    await context.close();
    // Stopped after the context is closed, so no page is left using the server.
    await reader.stop();
  }
  const keys = Object.keys(runs[0]!) as (keyof Figures)[];
  // The median is taken for each figure on its own, so the result can mix runs. Opening times of
  // 300, 500 and 320 give 320, whichever run had the middle jump.
  return Object.fromEntries(
    keys.map((key) => [key, median(runs.map((run) => run[key]))]),
  ) as unknown as Figures;
}

async function measure(page: Page, reader: Reader): Promise<Figures> {
  const drawn = (number: number): Promise<number> =>
    page.evaluate((number) => globalThis.watch.drawn(number), number);
  const found = (): Promise<number> => page.evaluate(() => globalThis.watch.found());
  // An init script runs in each new document before the document's own scripts. It must be added
  // before the first visit, and is there again after the second.
  await page.addInitScript(watchPages, reader.pageBoxes);

  await reader.start(page);
  await reader.open(page);
  const open = await drawn(1);
  // The search starts as soon as page 1 is drawn, with no time for the viewer to prepare.
  await reader.find(page);
  const findAtOnce = await found();

  await reader.start(page);
  // A viewer that opens the book again by itself must not be asked to open it twice.
  if (!(await page.locator(reader.pageBoxes).first().isVisible())) await reader.open(page);
  await drawn(1);
  await page.waitForTimeout(A_WHILE);
  const jumps: number[] = [];
  // The targets lie far apart and go both ways. The fourth fastest of the seven jumps counts.
  for (const target of [700, 300, 820, 150, 700, 450, 650]) {
    await reader.goTo(page, target);
    jumps.push(await drawn(target));
    await page.waitForTimeout(300);
  }
  await reader.find(page);
  const findLater = await found();

  await reader.goTo(page, 100);
  // Scrolling starts only when page 100 is drawn, so blank paper left by the jump is not blamed on
  // it.
  await drawn(100);
  const scrolled = await page.evaluate(() => globalThis.watch.scroll(50, 2000));
  await page.waitForTimeout(500);
  // Read after the scroll and a short rest, so it tells what the viewer keeps once many pages have
  // passed.
  const memory = await page.evaluate(() => globalThis.watch.memory());
  return { open, jump: median(jumps), findAtOnce, findLater, ...scrolled, ...memory };
}
