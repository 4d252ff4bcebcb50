import type { Page } from "@playwright/test";
import { startModels, type ModelServer } from "../support/models";
import { openProject, test as base, type Workspace } from "../support/workspace";

/** Journeys with the real host, whose models follow a script. */
export const test = base.extend<{ models: ModelServer }>({
  models: async ({ page: _ }, use) => {
    const models = await startModels();
    await use(models);
    await models.stop();
  },
});

/** Opens the project with the assistant beside it. */
export async function openAssistant(page: Page, workspace: Workspace, models: ModelServer): Promise<void> {
  await openProject(page, workspace);
  await page.evaluate((config) => globalThis.desktopBridge?.saveAIConfig?.(config), models.config());
  await page.keyboard.press("Control+/");
}

export async function say(page: Page, text: string): Promise<void> {
  const message = page.getByRole("textbox", { name: "Message" });
  await message.fill(text);
  await message.press("Enter");
}
