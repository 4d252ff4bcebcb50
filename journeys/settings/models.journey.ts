/*
 * Sets up model providers in the settings dialog and follows what is saved down to the record on
 * disk. The tests read and damage that record directly, so they see what the host really stored
 * and not just what the dialog shows. The models fixture answers in place of the providers and
 * keeps the requests it received. A text search over whole folders shows where a key has ended up.
 */
import type { Locator, Page } from "@playwright/test";
import { execFileSync } from "node:child_process";
import { mkdir, readFile, rename, rmdir, stat, writeFile } from "node:fs/promises";
import path from "node:path";
import type { AIConfig } from "../../bridge/assistant";
import { test } from "../chat/conversation";
import { WRONG_KEY } from "../support/models";
import { expect, openProject, reopenProject, type Workspace } from "../support/workspace";

/**
 * Distinctive enough to be searched for in files, where a hit can only come from this test.
 */
const KEY = "k-4711-of-the-user";

function recordOf({ home }: Workspace): string {
  return path.join(home, "assistant.json");
}

async function storedConfig(workspace: Workspace): Promise<AIConfig> {
  return JSON.parse(await readFile(recordOf(workspace), "utf8")) as AIConfig;
}

/** The files below some folders in which a text stands. */
function filesWith(text: string, ...folders: string[]): string[] {
  // The text is taken literally and only file names are printed. When nothing matches, grep ends
  // with status 1 and execFileSync throws, so the catch turns that into an empty list.
  try {
    return execFileSync("grep", ["-rlF", "--exclude-dir=site-packages", text, ...folders])
      .toString()
      .trim()
      .split("\n");
  } catch {
    return [];
  }
}

/**
 * Answers the dialog as a locator, which is looked up anew at each use and so stays valid when the
 * dialog is closed and opened again.
 */
async function openProviders(page: Page): Promise<Locator> {
  const settings = page.getByRole("dialog", { name: "Settings" });
  await page.getByRole("button", { name: "Settings", exact: true }).click();
  await settings.getByRole("button", { name: "Providers" }).first().click();
  return settings;
}

/**
 * The dialog closes once saving is through, so callers may read the record right after this.
 */
async function save(settings: Locator): Promise<void> {
  await settings.getByRole("button", { name: "Save", exact: true }).click();
  await expect(settings).toHaveCount(0);
}

test("a key leads to models, of which the chosen one answers also after a restart", async ({
  page,
  workspace,
  models,
}) => {
  const baseUrl = models.addresses["anthropic-messages"];
  // Written before the page is opened, so that requests meant for Anthropic go to the fixture from
  // the start.
  await writeFile(recordOf(workspace), JSON.stringify({ adapters: { anthropic: { baseUrl } } }));
  await page.goto(workspace.address);
  await page.getByRole("button", { name: "Open Settings" }).click();
  const settings = page.getByRole("dialog", { name: "Settings" });
  const provider = settings.getByRole("listitem", { name: "Anthropic" });
  await provider.getByRole("switch", { name: "Anthropic" }).click();

  const key = provider.getByRole("textbox", { name: "API Key" });
  const discover = provider.getByRole("button", { name: "Discover Models" });
  // The refused key comes first, to show that its message does not stand in the way of a second
  // attempt.
  await key.fill(WRONG_KEY);
  await discover.click();
  await expect(provider.getByRole("alert")).toHaveText("Anthropic refused the key.");
  await key.fill(KEY);
  await discover.click();
  // Both models are pinned, so that the chat has a choice: it begins with the first, and the test
  // picks the second.
  for (const model of ["scripted-1", "scripted-2"]) {
    await provider
      .getByRole("listitem")
      .filter({ hasText: model })
      .getByRole("button", { name: "Pin to Chat" })
      .click();
  }
  // However far the page was scrolled.
  await expect(settings.getByRole("heading", { name: "Settings" })).toBeInViewport();
  await save(settings);
  await expect(page.getByText("Before the assistant will answer")).toHaveCount(0);

  await openProject(page, workspace);
  await page.keyboard.press("Control+/");
  const model = page.getByRole("combobox", { name: "Model" });
  await expect(model).toHaveValue("anthropic/scripted-1");
  await model.selectOption("★ scripted-2");
  await expect(model).toHaveValue("anthropic/scripted-2");

  // With the host restarted and the page loaded anew, the choice can only come from what was
  // stored.
  await workspace.stop();
  await workspace.start();
  await page.goto(workspace.address);
  await reopenProject(page);
  await page.keyboard.press("Control+/");
  await expect(model).toHaveValue("anthropic/scripted-2");
  // The reply is laid ready before the question is sent.
  models.reply({ text: "Forty-two." });
  await page.getByRole("textbox", { name: "Message" }).fill("What is it?");
  await page.getByRole("textbox", { name: "Message" }).press("Enter");
  await expect(page.getByRole("article", { name: "Assistant" })).toContainText("Forty-two.");
  // The last request shows that the chosen model and the saved key were used, not just displayed.
  expect(models.requests.at(-1)).toMatchObject({ model: "scripted-2", headers: { "x-api-key": KEY } });

  // The conversation is stored a moment after its last change.
  await expect.poll(() => filesWith("Forty-two.", workspace.home)).not.toEqual([]);
  // The conversation is on disk by now, so the search covers it too. The record must be the only
  // file with the key, in the home as well as in the project.
  expect(filesWith(KEY, workspace.home, workspace.folder)).toEqual([recordOf(workspace)]);
  // The mask keeps the rights of group and others: 0o600 gives 0, while 0o644 would give 0o044.
  expect((await stat(recordOf(workspace))).mode & 0o077).toBe(0);
  // IndexedDB is left out of the storage state unless asked for, and the key must not be there
  // either.
  const kept = await page.context().storageState({ indexedDB: true });
  expect(JSON.stringify(kept)).not.toContain(KEY);
});

test("a question without a model leads to one, and is then answered", async ({ page, workspace, models }) => {
  await openProject(page, workspace);
  await page.keyboard.press("Control+/");
  const message = page.getByRole("textbox", { name: "Message" });
  // The last answer is looked up at each use, so after the second question this means the new one.
  const answer = page.getByRole("article", { name: "Assistant" }).last();
  await message.fill("Hello?");
  await message.press("Enter");
  await expect(answer).toContainText("No key is stored for Google Gemini.");
  await answer.getByRole("button", { name: "Open model settings" }).click();
  const settings = page.getByRole("dialog", { name: "Settings" });
  await expect(settings.getByRole("textbox", { name: "API Key" })).toBeFocused();

  const provider = settings.getByRole("listitem", { name: "LM Studio" });
  await provider.getByRole("switch", { name: "LM Studio" }).click();
  const address = provider.getByRole("textbox", { name: "Server URL" });
  const discover = provider.getByRole("button", { name: "Discover Models" });
  // Nothing is expected to listen on this port, so the connection fails at once.
  await address.fill("http://127.0.0.1:9/v1");
  await discover.click();
  await expect(provider.getByRole("alert")).toHaveText("LM Studio (local) could not be reached.");
  await address.fill(models.addresses["openai-completions"]);
  await discover.click();
  await provider.getByRole("button", { name: "Pin to Chat" }).first().click();
  await save(settings);

  // The question is asked again in the same conversation, now with a model to answer it.
  await message.fill("Hello?");
  await message.press("Enter");
  await expect(answer).toHaveText("Hello.");
});

test("a configuration that cannot be read is never replaced", async ({ page, workspace }) => {
  const file = recordOf(workspace);
  const stored = JSON.stringify({
    adapters: { xai: { enabled: true, apiKey: KEY, pinnedModels: ["grok"] } },
  });
  await writeFile(`${file}.away`, stored);
  // A folder in place of the file makes reading fail although something is there. That differs
  // from a missing file, which would simply mean that nothing was set up yet.
  await mkdir(file);
  await openProject(page, workspace);
  const settings = await openProviders(page);
  await expect(settings.getByRole("alert")).toContainText("Your settings could not be read");
  await expect(settings.getByRole("button", { name: "Save", exact: true })).toBeDisabled();

  // The real file returns to its place before the second attempt, with the key it had all along.
  await rmdir(file);
  await rename(`${file}.away`, file);
  await settings.getByRole("button", { name: "Try again" }).click();
  await settings.getByRole("switch", { name: "Local-only mode" }).click();
  await save(settings);
  // The new switch is stored next to the old key, so saving built on the file as read again and
  // not on the failed first attempt.
  expect(await storedConfig(workspace)).toMatchObject({
    localOnly: true,
    adapters: { xai: { apiKey: KEY } },
  });

  // Half a file is kept, keys and all, and the user begins anew.
  await writeFile(file, stored.slice(0, -20));
  await openProviders(page);
  await expect(settings.getByRole("alert")).toContainText("A stored file was damaged. It was kept");
  await settings.getByRole("button", { name: "Try again" }).click();
  await expect(settings.getByRole("switch", { name: "Local-only mode" })).not.toBeChecked();
  // The key is now found only in the copy set aside, no longer in the record itself.
  expect(filesWith(KEY, workspace.home)).toEqual([expect.stringContaining("assistant.json.damaged-")]);
});

test("what two windows save does not take each other back", async ({ page, workspace, context }) => {
  await openProject(page, workspace);
  const first = await openProviders(page);
  const other = await context.newPage();
  await other.goto(workspace.address);
  // Both dialogs are open before either saves, so the second knows nothing of the key for Mistral
  // when it saves the one for Groq.
  const second = await openProviders(other);
  for (const [settings, name] of [
    [first, "Mistral"],
    [second, "Groq"],
  ] as const) {
    const provider = settings.getByRole("listitem", { name });
    await provider.getByRole("switch", { name }).click();
    await provider.getByRole("textbox", { name: "API Key" }).fill(`key of ${name}`);
    await save(settings);
  }
  // Both keys must be there: the later save may change only what was changed in its own window.
  expect(await storedConfig(workspace)).toMatchObject({
    adapters: { mistral: { apiKey: "key of Mistral" }, groq: { apiKey: "key of Groq" } },
  });
});
