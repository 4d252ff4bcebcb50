import type { Locator, Page } from "@playwright/test";
import { expect, openProject, type Workspace } from "../support/workspace";

/** Opens a PDF from the explorer and answers the area that shows its pages. */
export async function openPdf(
  page: Page,
  workspace: Workspace,
  name: string,
  content: Uint8Array,
): Promise<Locator> {
  await workspace.write(name, content);
  await openProject(page, workspace);
  await page.getByRole("treeitem", { name }).click();
  return page.getByRole("region", { name: `Pages of ${name}` });
}

export async function goToPage(page: Page, number: number): Promise<void> {
  const box = page.getByRole("textbox", { name: "Page number" });
  await box.fill(String(number));
  await box.press("Enter");
  await expect(pageBox(page, number)).not.toHaveAttribute("aria-busy");
}

/** The page with this number; it is busy until it is drawn. */
export function pageBox(page: Page, number: number): Locator {
  return page.getByRole("group", { name: `Page ${number}`, exact: true });
}

/** The middle of an element in the window. */
export async function middleOf(element: Locator): Promise<{ x: number; y: number }> {
  const box = await element.boundingBox();
  if (!box) throw new Error("The element is not shown.");
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}
