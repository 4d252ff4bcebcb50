/*
 * Checks how edits in the settings are merged into a stored configuration and which pages count as
 * unsaved, working on plain objects without rendering anything.
 */
import { expect, it } from "vitest";
import type { AIConfig, ProviderAdapter } from "../../../bridge/assistant";
import { draftOf, unsavedPages, withEdits } from "./edits";

/** What a configuration becomes when the user sets one provider up and saves. */
function afterSettingUp(stored: AIConfig, id: string, adapter: ProviderAdapter): AIConfig {
  const before = draftOf(stored);
  // Merges over the draft's adapter, defaults included. Google is enabled by default, so its rows
  // give only a key, while the openai row must set `enabled` itself.
  const edited = { ...before.adapters?.[id], ...adapter };
  return withEdits(stored, before, { ...before, adapters: { ...before.adapters, [id]: edited } });
}

// The last column is the expected `modelName`, with undefined where no model may be picked.
it.each<[string, AIConfig, string, ProviderAdapter, string | undefined]>([
  ["a key alone is enough", {}, "openai", { enabled: true, apiKey: "k" }, "openai/gpt-5.4-mini"],
  ["a pinned model comes first", {}, "google", { apiKey: "k", pinnedModels: ["pro"] }, "google/pro"],
  [
    "its name may begin with another provider's",
    {},
    "openrouter",
    { enabled: true, apiKey: "k", pinnedModels: ["openai/gpt"] },
    "openrouter/openai/gpt",
  ],
  ["a provider without its key is no choice", {}, "xai", { enabled: true, pinnedModels: ["g"] }, undefined],
  [
    "a chosen model stays",
    { provider: "ollama", modelName: "llama" },
    "google",
    { apiKey: "k", pinnedModels: ["pro"] },
    "llama",
  ],
])("the first model for conversations: %s", (_, stored, id, adapter, modelName) => {
  expect(afterSettingUp(stored, id, adapter).modelName).toBe(modelName);
});

it("leaves nothing of a key that was taken out", () => {
  // The key stands in two places, beside the adapters and inside one. Searching the whole JSON
  // catches a copy left in either.
  const stored = { provider: "xai", modelName: "g", apiKey: "old", adapters: { xai: { apiKey: "old" } } };
  expect(JSON.stringify(afterSettingUp(stored, "xai", { apiKey: "" }))).not.toContain("old");
});

it("marks the pages with edits, until these are undone", () => {
  const before = draftOf({ taskModels: { editor: "xai/g" } });
  // A missing `localOnly` counts as false, so setting it to true is a change.
  expect([...unsavedPages(before, { ...before, localOnly: true })]).toEqual(["providers"]);
  expect([...unsavedPages(before, { ...before, taskModels: undefined })]).toEqual(["latex"]);
  // A clone is another object with equal content, which shows that values are compared and not
  // references.
  expect([...unsavedPages(before, structuredClone(before))]).toEqual([]);
});
