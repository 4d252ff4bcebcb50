/*
 * Has the scripted model call tools in two journeys: a long Python program that is stopped
 * halfway, and a read inside the private folder. Both check effects outside the chat, in a file on
 * the disk or in the requests the model received.
 */
import { expect } from "../support/workspace";
import { openAssistant, say, test } from "./assistant";

test("a running program shows what it does, and a stop ends it", async ({ page, workspace, models }) => {
  await openAssistant(page, workspace);
  // A thousand rounds of 0.05 seconds last at least 50, so the program is still busy when it is
  // stopped.
  const code = `import time
for n in range(1000):
    print("step", n, flush=True)
    open("steps.txt", "w").write(str(n))
    time.sleep(0.05)`;
  models.reply(
    { text: "This takes a while.", calls: [{ name: "run_python", args: { code, purpose: "Counts" } }] },
    { text: "Done." },
  );
  await say(page, "Count");
  await expect(page.getByRole("alert")).toContainText("for n in range(1000)");
  await page.getByRole("button", { name: "Allow" }).click();
  // A visible step proves that the loop has begun before the stop.
  await expect(page.getByText(/Python · \d+s of 600s — step \d+/)).toBeVisible();
  await page.getByRole("button", { name: "Stop generating" }).click();

  const answers = page.getByRole("article", { name: "Assistant" });
  await expect(answers).toContainText("This takes a while.");
  await expect(answers).toContainText("The turn stopped before it finished");
  // A surviving program would raise this number during the next turn, so an equal text afterwards
  // shows that it ended.
  const steps = await workspace.read("steps.txt");
  await say(page, "And now?");
  await expect(answers.last()).toHaveText("Done.");
  expect(await workspace.read("steps.txt")).toBe(steps);
});

test("a file in the private folder stays there, whoever asks for it", async ({ page, workspace, models }) => {
  await workspace.write("private/diary.md", "a secret");
  await openAssistant(page, workspace);
  models.reply(
    { calls: [{ name: "read_file", args: { path: "private/diary.md" } }] },
    { text: "That folder is closed to me." },
  );
  await say(page, 'What does @"private/diary.md" say?');
  await expect(page.getByRole("article", { name: "Assistant" })).toHaveText("That folder is closed to me.");
  const sent = models.requests.map((request) => request.body).join("\n");
  expect(sent).toContain("diary.md is in your private/ folder");
  expect(sent).not.toContain("a secret");
});
