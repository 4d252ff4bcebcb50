/*
 * Drives Jupyter notebooks in the app through the page, with the roles and names that a user would
 * meet. A test makes a notebook, or writes one into the workspace, opens the project and acts on
 * its cells by mouse and keyboard. What is checked is the page, and where saving matters also the
 * file on disk. Cells are addressed by their place, counted from one, and the tests lean on the
 * kernel's variables living on between runs. Since runs and saves end in their own time, most
 * checks wait or poll rather than read once.
 */
import { spawnSync } from "node:child_process";
import type { Page } from "@playwright/test";
import { markedProcesses, processMark } from "../support/processes";
import { expect, openProject, test } from "../support/workspace";

// Set for the whole file, so the host runs with the mark in these tests. The test that closes a
// running notebook counts processes through the helper from the same module.
test.use({ hostEnv: processMark });

/**
 * Builds the text of a format 4.5 notebook with one code cell that has not run for each source.
 * That format wants an id in a cell, hence "c0", "c1" and so on. The page counts from one, so "c0"
 * is the cell the tests call cell 1.
 */
function notebook(...sources: string[]): string {
  return JSON.stringify({
    nbformat: 4,
    nbformat_minor: 5,
    metadata: { kernelspec: { name: "python3", display_name: "Python 3", language: "python" } },
    cells: sources.map((source, index) => ({
      cell_type: "code",
      id: `c${index}`,
      metadata: {},
      execution_count: null,
      outputs: [],
      source,
    })),
  });
}

/**
 * The file's row is looked for after the click on its folder, so the folder has to be closed at
 * the start. The file name matches as a part of the row's name, the folder's name must match
 * whole.
 */
async function openFile(page: Page, folder: string, name: string): Promise<void> {
  await page.getByRole("treeitem", { name: folder, exact: true }).click();
  await page.getByRole("treeitem", { name }).click();
}

/**
 * Without the exact match, "Output of cell 1" would also find the output of cell 10.
 */
const output = (page: Page, cell: number) =>
  page.getByRole("group", { name: `Output of cell ${cell}`, exact: true });

test("a new notebook runs until a cell fails, and keeps what it showed", async ({ page, workspace }) => {
  await openProject(page, workspace);
  await page.getByRole("button", { name: "New Jupyter notebook" }).click();
  await page.getByRole("textbox", { name: "Title" }).fill("Decay");
  await page.getByRole("button", { name: "Create", exact: true }).click();

  // With the keyboard alone: out of the text, a cell below, into its text.
  await page.getByRole("textbox", { name: "Code of cell 2" }).click();
  // Replaces whatever the new cell starts with. The text is inserted in one go, without key
  // presses, so the editor cannot indent or complete it on the way.
  await page.keyboard.press("ControlOrMeta+a");
  await page.keyboard.insertText("x = 20\nprint('start')");
  // These become cells 3, 4 and 5. With x = 20 the table shows 21, the division fails, and the
  // last cell must stay without output.
  const others = ["import pandas as pd\npd.DataFrame({'value': [x + 1]})", "x / 0", "print('never')"];
  for (const source of others) {
    for (const key of ["Escape", "b", "Enter"]) await page.keyboard.press(key);
    await page.keyboard.insertText(source);
  }
  await page.getByRole("button", { name: "Run all" }).click();

  // The error is awaited first because it marks the end of the run. The check that cell 5 has no
  // output would pass at once if it came earlier, and prove nothing.
  await expect(output(page, 4)).toContainText("ZeroDivisionError");
  await expect(output(page, 2)).toHaveText("start");
  await expect(output(page, 3).frameLocator("iframe").getByRole("cell", { name: "21" })).toBeVisible();
  await expect(output(page, 5)).toHaveCount(0);
  // Cell 2 ran as [1], cell 3 as [2] and the failing cell 4 as [3], so a failed run takes a number
  // too.
  await expect(page.getByText("[3]", { exact: true })).toBeVisible();

  // The failed cell is mended and goes on with the variables that are there.
  await page.getByRole("textbox", { name: "Code of cell 4" }).click();
  await page.keyboard.press("ControlOrMeta+a");
  // 20 / 4 gives 5.0, but only if x is still there: cell 2 is not run again.
  await page.keyboard.type("x / 4");
  await page.keyboard.press("Shift+Enter");
  await expect(output(page, 4)).toContainText("5.0");
  // The reload must wait for this. What follows it is read back from the file, and a reload before
  // the save could lose the new output.
  await expect(page.getByRole("status").filter({ hasText: "Saved" })).toBeVisible();

  await page.reload();
  await page
    .getByRole("button", { name: /My research/ })
    .first()
    .click();
  await expect(output(page, 4)).toContainText("5.0");
  await expect(output(page, 2)).toHaveText("start");
  // The mended cell was the fourth run, and its number has to survive the reload with its output.
  await expect(page.getByText("[4]", { exact: true })).toBeVisible();

  // The path goes in as a JSON string, which Python reads as a string literal as well, so quotes
  // and spaces in it do no harm.
  const check = `import nbformat; nbformat.validate(nbformat.read(${JSON.stringify(`${workspace.folder}/code/Decay.ipynb`)}, as_version=4))`;
  // With "-W error" a mere warning from nbformat fails the check too. The text on stderr becomes
  // the message of the failed expectation.
  const { status, stderr } = spawnSync("/usr/bin/python3", ["-W", "error", "-c", check], {
    encoding: "utf8",
  });
  expect(status, stderr).toBe(0);
});

test("the keyboard goes on to a cell that outputs have pushed out of view", async ({ page, workspace }) => {
  // Four of these tables, 590 pixels high, make 2360 pixels of output, enough to push cell 2 out
  // of the window.
  const high = "class Table:\n  _repr_html_ = lambda self: '<div style=\"height: 590px\">a table'\n";
  await workspace.write(
    "long.ipynb",
    notebook(`${high}for _ in range(4): display(Table())`, "print('next')"),
  );
  await openProject(page, workspace);
  await page.getByRole("treeitem", { name: "long.ipynb" }).click();
  await page.getByRole("textbox", { name: "Code of cell 1" }).click();
  await page.keyboard.press("Shift+Enter");
  await expect(output(page, 1).locator("iframe")).toHaveCount(4);
  // Makes sure that the case is the intended one: if cell 2 were still in view, the next key press
  // would show nothing new.
  await expect(page.getByRole("textbox", { name: "Code of cell 2" })).not.toBeInViewport();
  // Nothing is clicked in between. The first Shift+Enter has to have moved the focus to cell 2 for
  // this one to run it.
  await page.keyboard.press("Shift+Enter");
  await expect(output(page, 2)).toHaveText("next");
});

test("an endless cell is stopped, and a deleted one comes back", async ({ page, workspace }) => {
  // The second cell prints "after True" only if n was counted up and still exists, so stopping
  // must interrupt the kernel and not start a fresh one.
  await workspace.write(
    "code/loop.ipynb",
    notebook("print('going')\nn = 0\nwhile True: n += 1", "print('after', n > 0)"),
  );
  await openProject(page, workspace);
  await openFile(page, "code", "loop.ipynb");
  await page.getByRole("button", { name: "Run", exact: true }).click();
  // What it prints is there before it ends.
  await expect(output(page, 1)).toHaveText("going");
  await page.getByRole("button", { name: "Stop", exact: true }).click();
  await expect(output(page, 1)).toContainText("KeyboardInterrupt");
  await page.getByRole("textbox", { name: "Code of cell 2" }).click();
  await page.keyboard.press("ControlOrMeta+Enter");
  await expect(output(page, 2)).toHaveText("after True");

  // The last such button belongs to cell 2. Undo has to bring back its output along with its code,
  // without another run.
  await page.getByRole("button", { name: "Delete cell" }).last().click();
  await expect(page.getByRole("region", { name: "Cell 2" })).toHaveCount(0);
  await page.getByRole("button", { name: "Undo delete" }).click();
  await expect(output(page, 2)).toHaveText("after True");
});

test("a notebook that is closed while it runs is saved once, and leaves nothing running", async ({
  page,
  workspace,
}) => {
  // A session of its own keeps the sleep out of the kernel's process group, so a signal to that
  // group does not reach it. It would sleep for more than two hours, so it cannot end by itself
  // during the test.
  const wait = 'import subprocess\nsubprocess.run(["sleep", "8711"], start_new_session=True)';
  await workspace.write("code/wait.ipynb", notebook(wait, "a = 1"));
  await openProject(page, workspace);
  await openFile(page, "code", "wait.ipynb");
  await page.getByRole("button", { name: "Run", exact: true }).click();
  // The process has to be seen running before the tab is closed, or the empty list further down
  // would be true from the start.
  await expect.poll(() => markedProcesses("8711").length).toBe(1);
  await page.getByRole("textbox", { name: "Code of cell 2" }).click();
  await page.keyboard.press("ControlOrMeta+End");
  // Closing follows the typing at once, so the file can hold these words only if closing does not
  // drop an edit that is still to be saved.
  await page.keyboard.type("  # the last word");
  await page.getByRole("button", { name: "Close tab" }).click();
  await expect.poll(() => workspace.read("code/wait.ipynb")).toContain("the last word");
  await expect.poll(() => markedProcesses("8711")).toEqual([]);

  // The end of the run comes after the notebook's own, and changes nothing any more.
  await workspace.write("code/wait.ipynb", "{}");
  // A write that should not come gives nothing to wait for, so a fixed time has to pass before the
  // file is read.
  await page.waitForTimeout(2000);
  expect(await workspace.read("code/wait.ipynb")).toBe("{}");
});

test("a notebook that is renamed keeps its variables, and comes back from its text", async ({
  page,
  workspace,
}) => {
  await workspace.write("study.ipynb", notebook("x = 41", "print(x + 1)"));
  await openProject(page, workspace);
  // The pattern fits the old and the new name, so the same locator serves before and after the
  // renaming.
  const file = page.getByRole("treeitem", { name: /\.ipynb/ });
  await file.click();
  await page.getByRole("textbox", { name: "Code of cell 1" }).click();
  await page.keyboard.press("Shift+Enter");
  await expect(page.getByText("[1]", { exact: true })).toBeVisible();
  await file.click({ button: "right" });
  await page.getByRole("menuitem", { name: "Rename" }).click();
  await page.keyboard.press("ControlOrMeta+a");
  await page.keyboard.type("decay.ipynb");
  await page.keyboard.press("Enter");
  await expect(page.getByRole("tab", { name: "decay.ipynb" })).toBeVisible();
  await page.getByRole("textbox", { name: "Code of cell 2" }).click();
  await page.keyboard.press("ControlOrMeta+Enter");
  // 41 + 1, although cell 1 ran under the old name and not since. The output must then turn up in
  // the file with the new name.
  await expect(output(page, 2)).toHaveText("42");
  await expect.poll(() => workspace.read("decay.ipynb")).toContain("42");

  await page.getByRole("button", { name: "Open the file as text (the raw JSON)" }).click();
  await expect(page.getByText('"cells"')).toBeVisible();
  await page.getByRole("button", { name: "Open as notebook" }).click();
  await expect(output(page, 2)).toHaveText("42");
});

test("a file that is no notebook says why and opens as text", async ({ page, workspace }) => {
  // A notebook of format 3 keeps its cells in worksheets and has no list of cells at the top, so
  // valid JSON alone does not make it one that can be shown.
  await workspace.write("code/old.ipynb", JSON.stringify({ nbformat: 3, worksheets: [] }));
  await openProject(page, workspace);
  await openFile(page, "code", "old.ipynb");
  await expect(page.getByText(/This notebook is in the old format 3/)).toBeVisible();
  await page.getByRole("button", { name: "Open the file as text" }).click();
  await expect(page.getByText('"worksheets"')).toBeVisible();
});

test("what another program writes into an open notebook is shown, and never lost without a question", async ({
  page,
  workspace,
}) => {
  await workspace.write("code/study.ipynb", notebook("x = 1"));
  await openProject(page, workspace);
  await openFile(page, "code", "study.ipynb");
  const first = page.getByRole("textbox", { name: "Code of cell 1" });
  await expect(first).toHaveText("x = 1");
  await workspace.write("code/study.ipynb", notebook("x = 2"));
  // Nothing has been typed yet, so the new text is taken over without a question.
  await expect(first).toHaveText("x = 2");

  await first.click();
  await page.keyboard.press("ControlOrMeta+End");
  // The typed 0 turns "x = 2" into "x = 20" on the page while the file gets "x = 3". Now both
  // sides have changed, and "Mine" must write the page's 20 over the 3.
  await page.keyboard.type("0");
  await workspace.write("code/study.ipynb", notebook("x = 3"));
  const question = page.getByRole("dialog", { name: /^Another program changed "study\.ipynb"/ });
  await question.getByRole("button", { name: "Mine" }).click();
  await expect.poll(() => workspace.read("code/study.ipynb")).toContain("x = 20");
});
