import type { AIConfig, ProviderAdapter } from "../../../bridge/assistant";
import { adapterFor, providerRefusal } from "../../../bridge/rules/models/providers";
import { DEFAULT_TIER_MODELS, tierDefaultModel } from "../../../bridge/rules/models/routing";
import { discoveryProviders, withChatModel } from "../../shared/models";
import type { SettingsPage } from "../sections";

/** What the settings show for the best-known providers before the user has set them up. */
export const defaultAdapters: Readonly<Record<string, ProviderAdapter>> = {
  google: { enabled: true, modelName: DEFAULT_TIER_MODELS.google.fast },
  openai: { enabled: false, modelName: "gpt-5.4-mini" },
  anthropic: { enabled: false, modelName: "claude-sonnet-4-6" },
  ollama: { enabled: false, modelName: "llama3.1:8b", ollamaUrl: "http://localhost:11434" },
};

/** The working copy of a stored configuration. */
export function draftOf(stored: AIConfig): AIConfig {
  return { ...stored, adapters: { ...defaultAdapters, ...stored.adapters } };
}

/**
 * The stored configuration with what the user has changed between `before` and `after`. All else stays
 * as it is stored now, since another window may have saved meanwhile.
 */
export function withEdits(stored: AIConfig, before: AIConfig, after: AIConfig): AIConfig {
  const next = withChanges(stored, before, after);
  next.adapters = withChanges(stored.adapters ?? {}, before.adapters ?? {}, after.adapters ?? {});
  return withKeyOfChat(withFirstModel(next));
}

function withChanges<Fields extends object>(stored: Fields, before: Fields, after: Fields): Fields {
  const next = { ...stored };
  for (const field of Object.keys({ ...before, ...after }) as (keyof Fields)[]) {
    if (isSame(before[field], after[field])) continue;
    if (after[field] === undefined) delete next[field];
    else next[field] = after[field];
  }
  return next;
}

function isSame(one: unknown, other: unknown): boolean {
  return JSON.stringify(one) === JSON.stringify(other);
}

/** Lets conversations use what was just set up, as long as the user has chosen no model for them. */
function withFirstModel(config: AIConfig): AIConfig {
  if (config.modelName) return config;
  const choices = discoveryProviders(config)
    .filter((id) => !providerRefusal(id, config))
    .map((id) => ({
      id,
      pinned: adapterFor(config, id)?.pinnedModels?.[0],
      usual: tierDefaultModel(config, id, "fast"),
    }));
  const choice = choices.find(({ pinned }) => pinned) ?? choices.find(({ usual }) => usual);
  const model = choice?.pinned ?? choice?.usual;
  return choice && model ? withChatModel(config, choice.id, model) : config;
}

/** The key of the chat's provider stands beside the adapters too; it must not outlive the other one. */
function withKeyOfChat(config: AIConfig): AIConfig {
  const adapter = adapterFor(config, config.provider || "google");
  return adapter ? { ...config, apiKey: adapter.apiKey } : config;
}

const VALUES: Partial<Record<SettingsPage, (draft: AIConfig) => unknown>> = {
  latex: ({ taskModels }) => [taskModels?.handwriting, taskModels?.editor],
  providers: ({ adapters, localOnly = false, provider, modelName }) => [
    adapters,
    localOnly,
    provider,
    modelName,
  ],
};

/** The pages on which something waits to be saved. An edit that was undone by hand does not count. */
export function unsavedPages(before: AIConfig, after: AIConfig): ReadonlySet<SettingsPage> {
  const pages = Object.keys(VALUES) as SettingsPage[];
  return new Set(pages.filter((page) => !isSame(VALUES[page]?.(before), VALUES[page]?.(after))));
}

/** A map without one entry; nothing at all when no other is left. */
export function withoutEntry<Value>(
  map: Record<string, Value> | undefined,
  key: string,
): Record<string, Value> | undefined {
  const rest = Object.entries(map ?? {}).filter(([name]) => name !== key);
  return rest.length > 0 ? Object.fromEntries(rest) : undefined;
}
