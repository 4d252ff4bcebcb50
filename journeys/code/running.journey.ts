/*
 * Runs Python from the editor, cell by cell and as a whole file, in a session that keeps its
 * variables. One test leads a failing cell through a proposed change by the model, an edit made
 * meanwhile, acceptance and undo. The other interrupts a loop and goes on in the same session.
 */
import { startModels } from "../support/models";
import { expect, test } from "../support/workspace";
import { openOnly, paneOf, useModels } from "./editor";

const STUDY = `# %% Data
import numpy as np
x = np.linspace(0, 6, 50)
# %% Plot
import matplotlib.pyplot as plt
plt.plot(x, np.sin(x))
plt.show()
print("points:", len(x))
# %% Sum
print(totl)
`;

/**
 * The part under FIND repeats the faulty line exactly, and the part below the divider takes its
 * place. x comes from the first cell.
 */
const FIX = `NOTE: The name was misspelt.
<<<<<<< FIND
print(totl)
=======
total = x.sum()
print(total)
>>>>>>> REPLACE`;

test("cells share variables and draw, and a failing one is mended by the model", async ({
  page,
  workspace,
}) => {
  await openOnly(page, workspace, "study.py", STUDY);
  const output = page.getByRole("region", { name: "Output" });
  // Shift+Enter runs the cell at the cursor and moves on to the next, so three presses go through
  // all three cells.
  await page.keyboard.press("Shift+Enter");
  await expect(output).toContainText("cell 1 · Data");
  await page.keyboard.press("Shift+Enter");
  await expect(output.getByText("points: 50")).toBeVisible();
  const figure = output.getByRole("img", { name: "Figure 1" });
  await figure.hover();
  await output.getByRole("button", { name: "Save" }).click();
  await expect(output.getByRole("button", { name: "Saved" })).toBeVisible();
  // A PNG file has these letters in its first bytes, so they are found even when it is read as
  // text.
  expect(await workspace.read("ai_workspace/plots/study_fig1.png")).toContain("PNG");

  await page.keyboard.press("Shift+Enter");
  // Lines count as in the file, wherever the cell stands.
  await expect(output.getByRole("alert")).toContainText("line 10");
  const models = await startModels({ text: FIX });
  await useModels(page, models);
  await output.getByRole("button", { name: "Fix with AI" }).click();
  const proposal = page.getByRole("region", { name: "Proposed change" });
  await expect(proposal).toContainText("The name was misspelt.");
  await expect(proposal).toContainText("total = x.sum()");
  expect(models.requests[0]?.body).toContain("name 'totl' is not defined");
  // From here on no model answers: updating and accepting the change have to do without one.
  await models.stop();

  // An edit elsewhere: the change moves along.
  await page.keyboard.press("ControlOrMeta+Home");
  await page.keyboard.type("# A first look\n");
  // The proposal was made for the text before this edit, so it must be updated before it can be
  // accepted.
  await expect(proposal.getByRole("button", { name: "Accept" })).toBeDisabled();
  await proposal.getByRole("button", { name: "Update the diff" }).click();
  await proposal.getByRole("button", { name: "Accept" }).click();
  const mended = `# A first look\n${STUDY.replace("print(totl)", "total = x.sum()\nprint(total)")}`;
  await expect(proposal).toBeHidden();
  await page.keyboard.press("ControlOrMeta+s");
  await expect.poll(() => workspace.read("study.py")).toBe(mended);
  // One undo takes back both lines of the change and leaves the comment typed earlier.
  await page.keyboard.press("ControlOrMeta+z");
  await page.keyboard.press("ControlOrMeta+s");
  await expect.poll(() => workspace.read("study.py")).toBe(`# A first look\n${STUDY}`);
});

test("the busy Run button stops an endless loop, and the session goes on", async ({ page, workspace }) => {
  // print joins its two arguments with a space, so "on my way" is found in the output and not in
  // the source.
  await openOnly(page, workspace, "loop.py", "n = 0\nprint('on', 'my way')\nwhile True: n += 1\n");
  const pane = paneOf(page, "loop.py");
  await page.keyboard.press("ControlOrMeta+Enter");
  // What it prints shows while it goes on.
  await expect(pane.getByText("on my way")).toBeVisible();
  await pane.getByRole("button", { name: "Stop" }).click();
  await expect(pane.getByRole("alert")).toContainText("KeyboardInterrupt");
  // The traceback must name the user's code and not the program that runs it.
  await expect(pane.getByRole("alert")).not.toContainText("driver.py");
  await page.keyboard.press("ControlOrMeta+a");
  // This replaces the whole text, so n can only come from the interrupted run.
  await page.keyboard.type("print('counted', n > 0)");
  await page.keyboard.press("ControlOrMeta+Shift+Enter");
  await expect(pane.getByText("counted True")).toBeVisible();
});
