/*
 * Puts an old chat with a failing script into the app's storage, reloads so that the panel reads
 * it, and runs the script. The error goes to the model, whose scripted reply is then run as the
 * proposed fix and has to draw a plot.
 */
import { expect, reopenProject } from "../support/workspace";
import { openChat, test } from "./conversation";

const FIXED = `Here it is:
\`\`\`python:run
import matplotlib.pyplot as plt
plt.plot([1, 2, 3])
plt.show()
\`\`\``;

test("a script that fails is fixed, and its second run shows a plot", async ({ page, workspace, models }) => {
  // Two of the waits below may take 20 seconds each.
  test.slow();
  models.reply({ text: FIXED });
  await openChat(page, workspace, models);
  await page.evaluate(async () => {
    const bridge = globalThis.desktopBridge;
    const projectId = (await bridge?.getProjects?.())?.[0]?.id;
    const index = `chatHistory_index_${projectId}`;
    // The panel stores a list of its own when there is none yet.
    const hasList = async () => Boolean(await bridge?.loadAppData?.(index));
    // Writing earlier would let the panel's own first list replace the one stored here.
    while (!(await hasList())) await new Promise((resolve) => setTimeout(resolve, 50));
    // Nothing defines plot, so Python ends with the NameError looked for in the request.
    const codeBlock = { code: "# Title: Heat\nplot(1)", language: "python", status: "pending" };
    await bridge?.saveAppData?.(`chatHistory_${projectId}_old`, {
      messages: [
        { id: "1", role: "user", content: "Plot it" },
        { id: "2", role: "assistant", content: "This script plots it.", codeBlock },
      ],
    });
    // The id "old" is also the end of the key above, which ties the entry to its messages.
    await bridge?.saveAppData?.(index, [{ id: "old", title: "Plot it", timestamp: 1 }]);
  });
  await page.reload();
  await reopenProject(page);
  await page.keyboard.press("Control+/");
  await page.getByRole("button", { name: "Execute Payload" }).click();
  const fix = page.getByRole("region", { name: "Proposed Fix Attempt 1" });
  await expect(fix).toBeVisible({ timeout: 20_000 });
  await expect(page.getByText("Code error")).toBeVisible();
  await fix.getByRole("button", { name: "Execute Payload" }).click();
  await expect(page.getByRole("img", { name: "Plot" })).toBeVisible({ timeout: 20_000 });
  expect(models.requests[0]?.body).toContain("name 'plot' is not defined");
});
