/*
 * Works out the options of a model menu from the configuration, one group for each provider that
 * has something to offer. Model ids are compared in a normalized form, but the options keep them
 * as they were written.
 */
import type { AIConfig, ModelListing } from "../../../bridge/assistant";
import { joinModelPin } from "../../../bridge/rules/models/pins";
import { adapterFor, providerInfo } from "../../../bridge/rules/models/providers";
import { discoveryProviders } from "./modelLists";

export interface ModelOption {
  /** The model pin. */
  value: string;
  label: string;
  id: string;
  provider: string;
}

export interface ModelOptionGroup {
  provider: string;
  label: string;
  options: ModelOption[];
}

/** The form in which model ids are compared. */
export function normalizeModelId(id: string | undefined): string {
  // Lower case comes first, so `Models/Abc` also loses its prefix and gives `abc`.
  return (id ?? "").toLowerCase().replace(/^models\//, "");
}

export function providerLabel(id: string, config: AIConfig): string {
  if (id === "google") return "Gemini";
  // An id without a known name is capitalized: `acme` gives `Acme`.
  return providerInfo(id, config)?.name ?? id.charAt(0).toUpperCase() + id.slice(1);
}

/** What a model menu offers: the pinned models of each provider that is on, and the present one. */
export function groupModelOptions(
  config: AIConfig,
  current: { provider?: string; modelName?: string },
): ModelOptionGroup[] {
  const present = normalizeModelId(current.modelName);
  return discoveryProviders(config).flatMap((provider) => {
    const { cachedModels = [], pinnedModels = [] } = adapterFor(config, provider) ?? {};
    const pinned = new Set(pinnedModels.map(normalizeModelId));
    const listed = new Set(cachedModels.map(({ id }) => normalizeModelId(id)));
    // Pinned models that the cached list lacks are still offered, after the listed ones, with
    // their id as name.
    const unlisted = pinnedModels.filter((id) => !listed.has(normalizeModelId(id)));
    const options = [...cachedModels, ...unlisted.map((id): ModelListing => ({ id, name: id }))]
      .filter(({ id }) => {
        const model = normalizeModelId(id);
        // The same model id under another provider does not count as the present one.
        return pinned.has(model) || (provider === current.provider && model === present);
      })
      .map(({ id, name }) => ({
        value: joinModelPin(provider, id),
        label: `★ ${name || id}`,
        id,
        provider,
      }));
    // An empty array makes flatMap leave out a provider without options, so no group is empty.
    return options.length > 0 ? [{ provider, label: providerLabel(provider, config), options }] : [];
  });
}
