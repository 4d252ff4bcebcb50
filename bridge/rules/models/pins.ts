import type { AIConfig } from "../../assistant";
import { knownProviderIds } from "./providers";

export interface PinnedModel {
  provider: string;
  modelName: string;
  /** The pin itself named its provider. */
  qualified: boolean;
}

/**
 * A pin names a model as "provider/model", or as the model alone, which is then one of the default
 * provider's. Models may have slashes in their own names. Null for an empty pin.
 */
export function parseModelPin(
  pin: unknown,
  defaultProvider = "google",
  config?: AIConfig | null,
): PinnedModel | null {
  const text = typeof pin === "string" ? pin.trim() : "";
  if (text === "") return null;
  const slash = text.indexOf("/");
  const provider = text.slice(0, Math.max(0, slash));
  const modelName = text.slice(slash + 1).trim();
  if (provider !== "" && modelName !== "" && knownProviderIds(config).has(provider)) {
    return { provider, modelName, qualified: true };
  }
  return { provider: defaultProvider || "google", modelName: text, qualified: false };
}

export function joinModelPin(provider: string | undefined, model: string | undefined): string {
  if (!model) return "";
  return provider ? `${provider}/${model}` : model;
}

/** Reads a pin that was stored apart from the configuration: only built-in providers qualify it. */
export function pinToProviderModel(
  pin: unknown,
  defaultProvider = "google",
): { provider: string; modelName: string } {
  const { provider, modelName } = parseModelPin(pin, defaultProvider) ?? {
    provider: defaultProvider,
    modelName: "",
  };
  return { provider, modelName };
}
