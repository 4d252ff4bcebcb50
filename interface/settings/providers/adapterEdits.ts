/*
 * Holds the edits that the provider settings make to adapters, as functions that return new
 * objects and leave their arguments untouched, so that they can be passed to the draft's updaters.
 * Pins are lists of model ids without repeats, and the functions that add to them keep it so.
 */
import type { AIConfig, AssistantBridge, ModelListing, ProviderAdapter } from "../../../bridge/assistant";
import { withChatModel } from "../../shared/models";

export type LocalServer = Awaited<ReturnType<AssistantBridge["detectLocalProviders"]>>["providers"][number];

export function togglePinnedModel(adapter: ProviderAdapter, model: string): ProviderAdapter {
  const pinned = adapter.pinnedModels ?? [];
  return {
    ...adapter,
    pinnedModels: pinned.includes(model) ? pinned.filter((id) => id !== model) : [...pinned, model],
  };
}

/** Lists and pins a model that the provider did not name. */
export function addModelTag(adapter: ProviderAdapter, tag: string): ProviderAdapter {
  // The two lists are checked separately: a tag that is already listed but not pinned gets only
  // the pin, and its listing keeps the name it has.
  const { cachedModels = [], pinnedModels = [] } = adapter;
  return {
    ...adapter,
    pinnedModels: [...new Set([...pinnedModels, tag])],
    cachedModels: cachedModels.some(({ id }) => id === tag)
      ? cachedModels
      : [...cachedModels, { id: tag, name: tag }],
  };
}

/** Switches a running server on, pins its models and lets conversations use the first one. */
export function adoptLocalServer(config: AIConfig, { id, baseUrl, models }: LocalServer): AIConfig {
  // Old pins are kept and joined with the server's models, while `cachedModels` is replaced. With
  // "a" pinned and a server that offers "b" and "a", the pins become "a", "b", the listing "b",
  // "a", and chat uses "b".
  const adapter = config.adapters?.[id];
  const next: AIConfig = {
    ...config,
    adapters: {
      ...config.adapters,
      [id]: {
        ...adapter,
        enabled: true,
        pinnedModels: [...new Set([...(adapter?.pinnedModels ?? []), ...models])],
        cachedModels: models.map((name): ModelListing => ({ id: name, name })),
        ...(id === "ollama" && baseUrl && { baseUrl, ollamaUrl: baseUrl }),
      },
    },
  };
  const [first] = models;
  // A server with no model loaded is still switched on, but the chat model stays as it was.
  return first ? withChatModel(next, id, first) : next;
}

/** The servers that answer, once for each address. */
export function answeringServers(servers: readonly LocalServer[]): LocalServer[] {
  const addresses = new Set<string>();
  return servers.filter(({ running, baseUrl }) => {
    // Of several entries with the same address the first is kept, so the order of the scan decides
    // which name is shown.
    if (!running || !baseUrl || addresses.has(baseUrl)) return false;
    addresses.add(baseUrl);
    return true;
  });
}
