/*
 * Drives the terminal through a browser page and judges the shell mostly by what it does outside
 * that page: the files it writes in the workspace and the processes it keeps running. Each test
 * opens the terminal, types commands as a person would, and polls for their effects, because the
 * shell works at its own pace.
 */
import type { Page } from "@playwright/test";
import { markedProcesses, processMark } from "../support/processes";
import { expect, openProject, test, type Workspace } from "../support/workspace";

test.use({ hostEnv: { ...processMark, SHELL: "/bin/bash", PS1: "$ " } });

async function openTerminal(page: Page, workspace: Workspace): Promise<void> {
  await openProject(page, workspace);
  await page.getByRole("button", { name: "Terminal", exact: true }).click();
  const input = page.getByRole("textbox", { name: "Terminal input" });
  // Typed keys go to whatever has the focus, so run only works after this wait and the focus that
  // follows.
  await expect(page.getByText("Starting shell…")).toBeHidden();
  await input.focus();
}

async function run(page: Page, command: string): Promise<void> {
  await page.keyboard.type(command);
  await page.keyboard.press("Enter");
}

test("a shell runs programs in the project folder and leaves none behind", async ({ page, workspace }) => {
  await openTerminal(page, workspace);
  await run(page, "pwd > where.txt; tty >> where.txt");
  // A read that fails because the file isn't there yet counts as no match, and the poll goes on.
  await expect.poll(() => workspace.read("where.txt").catch(() => "")).toMatch(/My research\n\/dev\//);
  // In the background, deaf to the end of its terminal, and in front.
  await run(page, "sleep 8601 & nohup sleep 8602 >/dev/null 2>&1 & sleep 8603");
  // "860" is the common start of 8601, 8602 and 8603, so one search finds all three. Seeing them
  // run first keeps the empty list below from passing before any has started.
  await expect.poll(() => markedProcesses("860").length).toBe(3);
  await page.getByRole("button", { name: "Close tab" }).click();
  await expect.poll(() => markedProcesses("860")).toEqual([]);
});

test("a flood of output holds neither the page nor the interrupt", async ({ page, workspace }) => {
  await openTerminal(page, workspace);
  await run(page, "yes 'a line of a program that prints a lot' | head -c 50000000; echo end > flood.txt");
  // The page answers while the output runs through it.
  await page.getByRole("button", { name: "My research" }).hover({ timeout: 2000 });
  await expect.poll(() => workspace.read("flood.txt").catch(() => ""), { timeout: 40_000 }).toBe("end\n");

  await run(page, "yes");
  await expect(page.getByText("y", { exact: true }).first()).toBeVisible();
  await page.keyboard.press("Control+c");
  // yes never ends by itself, so the shell gets to this command only once Control+C has stopped
  // it.
  await run(page, "echo free > after.txt");
  await expect.poll(() => workspace.read("after.txt").catch(() => ""), { timeout: 2000 }).toBe("free\n");
});
