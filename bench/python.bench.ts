/*
 * Measures how fast a live Python session answers, and whether the page stays responsive while a
 * terminal takes in 50 MB of output. The terminal test also times how soon Ctrl+C gives the shell
 * back. Files written by the shell tell the test when a command has been reached, so nothing has
 * to be read from the screen.
 */
import type { Page } from "@playwright/test";
import { expect, openProject, test } from "../journeys/support/workspace";
import { longestHold, median, report } from "./support/figures";

test("a live Python session answers", async ({ page, workspace }) => {
  await openProject(page, workspace);
  const times = await page.evaluate(async (folder) => {
    const times: number[] = [];
    for (let run = 0; run < 50; run += 1) {
      const start = performance.now();
      // The same key in each call continues one session, so only the first call can bear the cost
      // of starting it.
      const options = { session: "continue", sessionKey: "bench", displayLast: true } as const;
      await globalThis.desktopBridge?.pythonExecute?.("bench", "1 + 1", folder, "human", "bench.py", options);
      times.push(performance.now() - start);
    }
    // Leaves out that first call; the median is of the other 49.
    return times.slice(1);
  }, workspace.folder);
  report("1 + 1 in a live session", median(times), { limit: 30 });
});

test.describe("a program that prints 50 MB", () => {
  test.use({ hostEnv: { SHELL: "/bin/bash", PS1: "$ " } });

  test("in a terminal", async ({ page, workspace }) => {
    await openProject(page, workspace);
    await page.getByRole("button", { name: "Terminal", exact: true }).click();
    await expect(page.getByText("Starting shell…")).toBeHidden();
    await page.getByRole("textbox", { name: "Terminal input" }).focus();
    // The baseline: what holds the page while the terminal is idle.
    const idle = await longestHold(page, () => page.waitForTimeout(3000));

    const flood = "yes 'a line of a program that prints a lot' | head -c 50000000";
    // The sleep gives longestHold time to begin before the flood does. It is part of the time
    // until the last line.
    await run(page, `sleep 1; ${flood}; echo end > end.txt`);
    const started = Date.now();
    const held = await longestHold(page, async () => {
      // Reading fails until the file exists, and the empty text then keeps the poll going.
      await expect.poll(() => workspace.read("end.txt").catch(() => ""), { timeout: 60_000 }).toBe("end\n");
    });
    report("50 MB in a terminal: the page is held for", held, { baseline: idle, limit: 50 });
    report("The same, until the last line", Date.now() - started);

    await run(page, "yes 'a line of a program that prints a lot'");
    await page.waitForTimeout(2000);
    const pressed = Date.now();
    await page.keyboard.press("Control+c");
    // Typed straight after Ctrl+C, but run only when the shell is free again. It writes
    // milliseconds since 1970, which compare with Date.now() on the same machine.
    await run(page, "date +%s%3N > stopped.txt");
    // The shell creates the file before date writes to it, so an empty one means waiting on.
    await expect.poll(() => workspace.read("stopped.txt").catch(() => "")).not.toBe("");
    report("Ctrl+C in the middle of it", Number(await workspace.read("stopped.txt")) - pressed);
  });
});

async function run(page: Page, command: string): Promise<void> {
  await page.keyboard.type(command);
  await page.keyboard.press("Enter");
}
