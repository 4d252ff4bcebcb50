/*
 * Measures the application's shell: the size of the scripts its home page loads, the explorer with
 * 20,000 files, and switching among a hundred tabs. The files are written straight into the
 * workspace's folder, and for the first two figures of the explorer and for its changes the
 * longest hold of the page counts. Tab switching has no fixed limit but is reported against the
 * same measurement with five tabs.
 */
import { mkdir } from "node:fs/promises";
import path from "node:path";
import { gzipSync } from "node:zlib";
import type { Page } from "@playwright/test";
import { openProject, test } from "../journeys/support/workspace";
import { longestHold, median, report } from "./support/figures";

test("what the projects home loads", async ({ page, workspace }) => {
  // Reading a body takes time and the listener cannot wait, so the promises are kept and awaited
  // together later.
  const scripts: Promise<Buffer>[] = [];
  // Must listen before the visit, or the first scripts would be missed.
  page.on("response", (answer) => {
    if (answer.url().endsWith(".js")) scripts.push(answer.body());
  });
  await page.goto(workspace.address);
  await page.getByRole("heading", { name: /^Projects/ }).waitFor();
  // Each script is compressed by itself, as it would be sent, and counted in units of 1,000 bytes.
  const sizes = (await Promise.all(scripts)).map((script) => gzipSync(script).length / 1000);
  report(
    "Scripts of the projects home, compressed",
    sizes.reduce((sum, size) => sum + size, 0),
    { unit: "kB", limit: 160 },
  );
});

test("a project of 20,000 files", async ({ page, workspace }) => {
  // 200 folders of 100 files make the 20,000. Each folder is made before its files, which are
  // written together.
  for (let folder = 0; folder < 200; folder += 1) {
    await mkdir(path.join(workspace.folder, `data/run ${folder}`), { recursive: true });
    const names = Array.from({ length: 100 }, (_, number) => `data/run ${folder}/sample ${number}.csv`);
    await Promise.all(names.map((name) => workspace.write(name, "")));
  }
  await openProject(page, workspace);
  await page.getByRole("button", { name: "Projects" }).click();
  // The reload on the projects home empties the page's memory, so that going back has to build the
  // explorer anew while it is watched.
  await page.reload();
  const back = page.getByRole("button", { name: "Back to workspace" });
  await back.waitFor();
  const data = page.getByRole("treeitem", { name: "data", exact: true });
  const opening = await longestHold(page, async () => {
    await back.click();
    await data.click();
    await page.getByRole("treeitem", { name: "run 0" }).waitFor();
  });
  report("Longest hold while the explorer shows 20,000 files", opening, { limit: 50 });

  // The number of entries gives way to a button under the pointer.
  await page.mouse.move(700, 400);

  const changes: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    const hold = await longestHold(page, async () => {
      // "data" holds 200 folders, so the first new file brings its number of entries to 201 and
      // the fifth to 205. Waiting for the number shows that the explorer has taken in the change.
      await workspace.write(`data/a new file ${round}.csv`, "");
      await data.getByText(String(201 + round)).waitFor();
    });
    changes.push(hold);
  }
  report("Longest hold while it takes a change", Math.max(...changes), { limit: 50 });
});

test("switching between a hundred tabs", async ({ page, workspace }) => {
  await mkdir(path.join(workspace.folder, "markdowns"), { recursive: true });
  for (let number = 0; number < 100; number += 1) {
    await workspace.write(`markdowns/${number}.md`, `# Note ${number}\n\n${"Some words. ".repeat(200)}`);
  }
  await openProject(page, workspace);
  // The upper end is left out: this opens notes 0 to 4, and the later call adds 5 to 99 to them.
  await openTabs(page, workspace.folder, 0, 5);
  const few = await switchingTime(page);
  await openTabs(page, workspace.folder, 5, 100);
  report("Switching among 100 tabs", await switchingTime(page), { baseline: few });
});

async function openTabs(page: Page, folder: string, from: number, to: number): Promise<void> {
  for (let number = from; number < to; number += 1) {
    // Opens the note by the event and not through the explorer, so no row has to be found or
    // scrolled to.
    await page.evaluate((path) => {
      window.dispatchEvent(new CustomEvent("workspace:open-file", { detail: { path } }));
    }, `${folder}/markdowns/${number}.md`);
    const pane = page.getByRole("tabpanel", { name: `${number}.md`, exact: true });
    // Waits for the text before opening the next note, so each tab has shown its content once
    // before switching is timed.
    await pane.getByText("Some words.").first().waitFor();
  }
}

/** From a press on a tab until its pane is laid out, going back and forth between the first two. */
async function switchingTime(page: Page): Promise<number> {
  const times = await page.evaluate(async () => {
    const painted = (): Promise<void> =>
      new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve, 0)));
    const tabs = [...document.querySelectorAll<HTMLElement>("[role=tab]")];
    const times: number[] = [];
    for (let round = 0; round < 40; round += 1) {
      // Lets the frame of the last switch pass first, so that its painting is not counted in the
      // next one.
      await painted();
      const start = performance.now();
      // Even rounds press the first tab and odd ones the second, so a press does not fall on the
      // tab that the round before chose.
      tabs[round % 2]?.click();
      // The page is changed when the event is over.
      await Promise.resolve();
      if (tabs[round % 2]?.ariaSelected !== "true") throw new Error("The tab was not chosen yet.");
      // Reading a size makes the browser work out the new layout at once.
      document.body.getBoundingClientRect();
      times.push(performance.now() - start);
    }
    return times;
  });
  return median(times);
}
