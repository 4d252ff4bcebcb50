import type { Page } from "@playwright/test";
import { startModels, type ModelServer } from "../support/models";
import { openProject, test as base, type Workspace } from "../support/workspace";

/** Journeys whose questions a scripted model answers. */
export const test = base.extend<{ models: ModelServer }>({
  // oxlint-disable-next-line no-empty-pattern -- the runner reads from it which fixtures are wanted
  models: async ({}, use) => {
    const models = await startModels();
    await use(models);
    await models.stop();
  },
});

/** Shows the project with the side chat open, and has the model answer in it. */
export async function openChat(page: Page, workspace: Workspace, models: ModelServer): Promise<void> {
  await openProject(page, workspace);
  await page.evaluate((config) => globalThis.desktopBridge?.saveAIConfig?.(config), models.config());
  await page.keyboard.press("Control+/");
}
