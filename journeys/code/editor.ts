import type { Locator, Page } from "@playwright/test";
import type { ModelServer } from "../support/models";
import { expect, openProject, type Workspace } from "../support/workspace";

/** The tab of one open file. */
export function paneOf(page: Page, name: string): Locator {
  return page.getByRole("tabpanel", { name });
}

export function textOf(page: Page, name: string): Locator {
  return paneOf(page, name).getByRole("textbox", { name, exact: true });
}

/** Opens a file from the top of the project and puts the cursor before its first character. */
export async function openFile(page: Page, name: string): Promise<Locator> {
  await page.getByRole("treeitem", { name }).click();
  const text = textOf(page, name);
  await text.focus();
  await page.keyboard.press("ControlOrMeta+Home");
  return text;
}

/** Writes one file into the project and opens it. */
export async function openOnly(
  page: Page,
  workspace: Workspace,
  name: string,
  content: string | Uint8Array,
): Promise<Locator> {
  await workspace.write(name, content);
  await openProject(page, workspace);
  return openFile(page, name);
}

export async function useModels(page: Page, models: ModelServer): Promise<void> {
  const isSaved = await page.evaluate(
    (config) => globalThis.desktopBridge?.saveAIConfig?.(config),
    models.config(),
  );
  expect(isSaved).toBe(true);
}
