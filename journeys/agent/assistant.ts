import type { Page } from "@playwright/test";
import { writeFile } from "node:fs/promises";
import path from "node:path";
import { startModels, type ModelServer } from "../support/models";
import { openProject, test as base, type Workspace } from "../support/workspace";

/** Journeys with the real host, which is set up to ask scripted models. */
export const test = base.extend<{ models: ModelServer }>({
  models: async ({ workspace }, use) => {
    const models = await startModels();
    await writeFile(path.join(workspace.home, "assistant.json"), JSON.stringify(models.config()));
    await use(models);
    await models.stop();
  },
});

/** Opens the project with the assistant beside it. */
export async function openAssistant(page: Page, workspace: Workspace): Promise<void> {
  await openProject(page, workspace);
  await page.keyboard.press("Control+/");
}

export async function say(page: Page, text: string): Promise<void> {
  const message = page.getByRole("textbox", { name: "Message" });
  await message.fill(text);
  await message.press("Enter");
}
