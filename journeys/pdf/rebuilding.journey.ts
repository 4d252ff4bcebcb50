/*
 * Replaces or empties a PDF on disk while it is open and checks what the reader does with place,
 * zoom and pages. The version in each line tells old pages from new ones, while page and row
 * numbers stay the same for comparison. The last test compares a download with the file byte by
 * byte.
 */
import { readFile } from "node:fs/promises";
import { textPage, writePdf } from "../support/pdf";
import { expect, test } from "../support/workspace";
import { goToPage, middleOf, openPdf } from "./reader";

/** A paper as it is built again and again. */
function build(version: string, pageCount = 30): Buffer {
  // Row 20 of page 17 reads "draft 17.20" in one version and "final 17.20" in the next, at the
  // same spot on the page.
  return writePdf(
    Array.from({ length: pageCount }, (_none, index) =>
      textPage([
        `Page ${index + 1}`,
        ...Array.from({ length: 40 }, (_nothing, row) => `${version} ${index + 1}.${row}`),
      ]),
    ),
  );
}

test("a PDF that is built again stays where it was", async ({ page, workspace }) => {
  const view = await openPdf(page, workspace, "paper.pdf", build("draft"));
  await page.getByRole("button", { name: "Zoom in" }).click();
  await goToPage(page, 17);
  await view.hover();
  // Scrolls on into the page, so that returning merely to the top of page 17 would not pass.
  await page.mouse.wheel(0, 230);
  const old = view.getByText("draft 17.20");
  await expect(old).toBeInViewport();
  const before = await middleOf(old);

  await workspace.write("paper.pdf", build("final", 60));
  const rebuilt = view.getByText("final 17.20");
  await expect(rebuilt).toBeInViewport();
  // With 0 digits the two heights may differ by less than half a pixel.
  expect((await middleOf(rebuilt)).y).toBeCloseTo(before.y, 0);
  await expect(page.getByRole("button", { name: "150%" })).toBeVisible();
  await expect(page.getByText("/ 60")).toBeVisible();
});

test("a PDF that is only half written keeps the old pages until it is whole", async ({ page, workspace }) => {
  const view = await openPdf(page, workspace, "paper.pdf", build("draft"));
  await expect(view.getByText("draft 1.1", { exact: true })).toBeVisible();

  // An empty file stands for the moment in which a build has begun to write but is not done.
  await workspace.write("paper.pdf", "");
  await expect(page.getByRole("alert")).toContainText("The pages shown are from before it changed.");
  await expect(view.getByText("draft 1.1", { exact: true })).toBeVisible();

  await workspace.write("paper.pdf", build("final"));
  await expect(view.getByText("final 1.1", { exact: true })).toBeVisible();
  await expect(page.getByRole("alert")).toBeHidden();
});

test("the download has the bytes of the file", async ({ page, workspace }) => {
  const file = build("draft");
  await openPdf(page, workspace, "My paper (2).pdf", file);
  // The wait is set up before the click, so the event cannot be missed.
  const download = page.waitForEvent("download");
  await page.getByRole("button", { name: "Download PDF" }).click();
  expect((await download).suggestedFilename()).toBe("My paper (2).pdf");
  expect((await readFile(await (await download).path())).equals(file)).toBe(true);
});
