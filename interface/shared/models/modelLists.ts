import type { AIConfig, AssistantBridge, ModelListing } from "../../../bridge/assistant";
import {
  adapterFor,
  isBuiltIn,
  isLocalProvider,
  LOCAL_EMBEDDER,
  MANAGED_PROVIDER,
  PROVIDER_CATALOG,
  providerRefusal,
} from "../../../bridge/rules/models/providers";
import { bridge, messageOf } from "../bridge/bridge";
import { changeAIConfig, useAIConfig } from "./aiConfig";

/** How long a provider's list of models serves before it is fetched again. */
export const MODEL_CACHE_TTL_MS = 7 * 24 * 60 * 60 * 1000;

export interface ModelList {
  cachedModels: ModelListing[];
  cachedAt: number;
}

/** The providers that are on, in the order in which menus list them. */
export function discoveryProviders(config: AIConfig): string[] {
  const custom = Object.keys(config.adapters ?? {}).filter(
    (id) => !isBuiltIn(id) && config.adapters?.[id]?.catalog,
  );
  return [...Object.keys(PROVIDER_CATALOG), ...custom].filter(
    (id) =>
      id !== LOCAL_EMBEDDER &&
      id !== MANAGED_PROVIDER &&
      adapterFor(config, id)?.enabled &&
      (!config.localOnly || isLocalProvider(id, config)),
  );
}

/** Fetches the lists that are missing or old. A provider that gives none keeps the one it has. */
export async function discoverModels(
  config: AIConfig,
  listModels: AssistantBridge["listProviderModels"],
  now = Date.now(),
): Promise<Record<string, ModelList>> {
  const fresh: Record<string, ModelList> = {};
  for (const id of discoveryProviders(config)) {
    const { apiKey, baseUrl, ollamaUrl, cachedModels, cachedAt = 0 } = adapterFor(config, id) ?? {};
    const isFresh = cachedModels && cachedModels.length > 0 && now - cachedAt < MODEL_CACHE_TTL_MS;
    // Without its key a provider would only be told that this user has none.
    if (isFresh || providerRefusal(id, config)) continue;
    try {
      const models = await listModels({ provider: id, apiKey, baseUrl: baseUrl || ollamaUrl });
      if (models.length > 0) fresh[id] = { cachedModels: models.map(listingOf), cachedAt: now };
    } catch (error) {
      console.warn(`[Model-Discovery] Discovery for ${id} failed:`, messageOf(error));
    }
  }
  return fresh;
}

export function listingOf({ id, name }: ModelListing): ModelListing {
  return { id, name };
}

/** Puts lists into a configuration, whatever else has changed in it meanwhile. */
export function withModelLists(config: AIConfig, lists: Record<string, ModelList>): AIConfig {
  const adapters = { ...config.adapters };
  for (const [id, list] of Object.entries(lists)) adapters[id] = { ...adapterFor(config, id), ...list };
  return { ...config, adapters };
}

let refreshing: Promise<void> | null = null;

/** Brings the lists up to date, for all menus of the window at once. Menus work meanwhile. */
export function refreshModelLists(): void {
  refreshing ??= refresh().finally(() => {
    refreshing = null;
  });
}

async function refresh(): Promise<void> {
  const config = useAIConfig.getState();
  const { listProviderModels } = bridge();
  if (!config || !listProviderModels) return;
  const lists = await discoverModels(config, listProviderModels);
  if (Object.keys(lists).length === 0) return;
  await changeAIConfig((stored) => withModelLists(stored, lists)).catch((error: unknown) => {
    console.warn("[Model-Discovery] The lists could not be kept:", messageOf(error));
  });
}
