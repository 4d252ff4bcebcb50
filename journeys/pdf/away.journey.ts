/*
 * Stops the host before a PDF is clicked, expects the failure to be named, then starts the host
 * again and expects the page text without another click.
 */
import { textPage, writePdf } from "../support/pdf";
import { expect, openProject, test } from "../support/workspace";

test("a PDF opened while the host is away appears when it is back", async ({ page, workspace }) => {
  await workspace.write("paper.pdf", writePdf([textPage(["A paper"])]));
  // The engine is fetched ahead, perhaps just when the host is gone.
  await page.route("**/pdf.worker*", (route) => route.abort());
  // Waiting begins before the project is opened, since the request may already fail while
  // openProject is still running.
  const refused = page.waitForEvent("requestfailed");
  await openProject(page, workspace);
  await refused;
  await page.unroute("**/pdf.worker*");

  await workspace.stop();
  await page.getByRole("treeitem", { name: "paper.pdf" }).click();
  await expect(page.getByText("Quillmar's host is not running.")).toBeVisible();
  await workspace.start();
  await expect(page.getByText("A paper")).toBeVisible();
});
