/*
 * Opens a terminal of its own and one under a C file, and checks that neither shows the other's
 * output. Closing both tabs must end the shells and what still runs in them.
 */
import { expect, test } from "../support/workspace";
import { openOnly, paneOf } from "./editor";
import { markedProcesses, processMark } from "../support/processes";

// A fixed shell gives the processes the name searched for below.
test.use({ hostEnv: { ...processMark, SHELL: "/bin/bash" } });

const PROGRAM = `#include <stdio.h>
int main(void) { printf("6 * 7 = %d\\n", 6 * 7); return 0; }
`;

test("a C file runs in the editor's terminal, apart from another one", async ({ page, workspace }) => {
  await openOnly(page, workspace, "answer.c", PROGRAM);
  await page.getByRole("button", { name: "Terminal", exact: true }).first().click();
  const other = page.getByRole("tabpanel", { name: "Terminal" });
  // The shell's prompt.
  await expect(other.locator(".xterm-rows")).toContainText(/[$#]/);
  await other.getByRole("textbox", { name: "Terminal input" }).focus();
  // The shell works out the sum, so "only-44" is its output and not the typed line. The long sleep
  // is still running when the tab is closed.
  await page.keyboard.type("echo only-$((40 + 4)); sleep 4321\n");
  await expect(other.getByText("only-44")).toBeVisible();

  await page.getByRole("tab", { name: "answer.c" }).click();
  const pane = paneOf(page, "answer.c");
  await pane.getByRole("button", { name: "Run", exact: true }).click();
  const terminal = pane.getByRole("region", { name: "Terminal" });
  await expect(terminal.getByText("6 * 7 = 42")).toBeVisible();
  await expect(terminal.getByText("only-44")).toHaveCount(0);
  await page.getByRole("tab", { name: "Terminal" }).click();
  await expect(other.getByText("6 * 7 = 42")).toHaveCount(0);

  // One shell for each terminal, counted before closing so that the empty list below means
  // something.
  expect(markedProcesses("bash")).toHaveLength(2);
  for (const name of ["Terminal", "answer.c"]) {
    await page.getByRole("tab", { name }).getByRole("button", { name: "Close tab" }).click();
  }
  await expect.poll(() => markedProcesses("bash").concat(markedProcesses("sleep"))).toEqual([]);
});
