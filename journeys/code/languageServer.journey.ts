/*
 * Works with pyright through the editor: first as a user who completes, hovers and jumps between
 * two files, then as one whose server is killed again and again. Waits are long because the server
 * has to start and read the files before it answers.
 */
import { expect, test } from "../support/workspace";
import { openOnly, paneOf, textOf } from "./editor";
import { markedProcesses, processMark } from "../support/processes";

// The host runs with this mark in its environment, the counterpart of the search by
// markedProcesses below.
test.use({ hostEnv: processMark });

const SHAPES = `import math


def area(radius):
    """The area of a circle."""
    return math.pi * radius**2
`;

test("Python's server completes, explains, finds definitions and marks what is missing", async ({
  page,
  workspace,
}) => {
  test.slow();
  await workspace.write("shapes.py", SHAPES);
  const text = await openOnly(page, workspace, "main.py", "import shapes\nfrom shapes import volume\n\n");
  const patience = { timeout: 40_000 };
  await expect(paneOf(page, "main.py").getByText("pyright")).toBeVisible(patience);
  const mark = text.locator(".cm-lintRange-error", { hasText: "volume" });
  await expect(mark).toBeVisible(patience);
  // The sidebar may fold meanwhile, and the text then moves away from under the pointer.
  await expect(async () => {
    await mark.hover();
    // A short limit lets a vain attempt end, so that the pointer is placed anew within the 40
    // seconds.
    await expect(page.getByText('"volume" is unknown import symbol')).toBeVisible({ timeout: 2000 });
  }).toPass(patience);

  await page.keyboard.press("ControlOrMeta+End");
  await page.keyboard.type("shapes.ar");
  await page.getByRole("option", { name: "area" }).click(patience);
  await expect(text).toContainText("shapes.area");
  await text.getByText("area", { exact: true }).hover();
  await expect(page.getByText("The area of a circle.")).toBeVisible(patience);

  // The cursor still stands at the end of the completed name, for hovering moves only the pointer.
  await page.keyboard.press("F12");
  await expect(textOf(page, "shapes.py")).toBeFocused(patience);
  await expect(paneOf(page, "shapes.py").getByText("Ln 4, Col 1")).toBeVisible();

  // The missing name appears in the other file, and the mark goes.
  await page.keyboard.press("ControlOrMeta+End");
  await page.keyboard.type("\nvolume = 1\n");
  await page.keyboard.press("ControlOrMeta+s");
  await page.getByRole("tab", { name: "main.py" }).click();
  await expect(text).toBeVisible();
  await expect(mark).toBeHidden(patience);
});

test("a server that ends by itself is started again, and named as stopped when it keeps ending", async ({
  page,
  workspace,
}) => {
  test.slow();
  await openOnly(page, workspace, "main.py", "import os\n");
  const pane = paneOf(page, "main.py");
  let last = 0;
  for (let ends = 0; ends < 4; ends += 1) {
    // The server killed last may still be listed, so its number is passed over. 0 stands for none
    // yet.
    const next = (): number => markedProcesses("pyright").find((pid) => pid !== last) ?? 0;
    await expect.poll(next, { timeout: 40_000 }).toBeGreaterThan(0);
    await expect(pane.getByText("pyright")).toBeVisible({ timeout: 40_000 });
    last = next();
    process.kill(last, "SIGKILL");
  }
  // The first three kills are each followed by a new server; the fourth is not, and the pane names
  // the signal.
  await expect(pane.getByText(/^Python: language server stopped \(was ended by SIGKILL\)/)).toBeVisible();
});
