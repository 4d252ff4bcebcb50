import type { AIConfig, ProviderAdapter } from "../../bridge/assistant";
import { joinModelPin, parseModelPin } from "../../bridge/rules/models/pins";
import {
  adapterFor,
  isLocalProvider,
  providerAddress,
  providerInfo,
  type ProviderInfo,
} from "../../bridge/rules/models/providers";
import { resolveTaskModel, resolveTierModel, type ModelTask } from "../../bridge/rules/models/routing";

/** What a model is wanted for: the conversation, or one of the fixed jobs. */
export type Purpose = "chat" | ModelTask;

export interface ChosenModel {
  provider: string;
  modelName: string;
  /** Provider and model as one text. */
  pin: string;
  info: ProviderInfo;
  adapter: ProviderAdapter;
  address: string | null;
  key: string;
  isLocal: boolean;
}

/** No model can answer as things are set up. The message says where to change that. */
export class NoModel extends Error {
  constructor(
    message: string,
    readonly reason?: "local-only" | "provider-off",
  ) {
    super(message);
  }
}

const PLACE: Record<Purpose, string> = {
  chat: "Choose one in Settings, under Providers.",
  editor: "Choose one in Settings, under Notebook → LaTeX.",
  handwriting: "Choose one in Settings, under Notebook → LaTeX.",
  transcription: "Choose one in Settings, under Providers.",
  vision: "Choose one in Settings, under Providers.",
};

/** The model for a purpose. Throws `NoModel` when there is none that may be used. */
export function chooseModel(stored: AIConfig | null, purpose: Purpose): ChosenModel {
  // The page holds a placeholder of this name until it has read the configuration.
  const config = { ...stored, provider: providerOf(stored) };
  const { provider, modelName } =
    purpose === "chat" ? chatModel(config) : resolveTaskModel(config, purpose, config.provider);
  const info = providerInfo(provider, config);
  if (!info || !modelName) throw new NoModel(`No model is set up for this. ${PLACE[purpose]}`);

  const adapter = adapterFor(config, provider);
  const isLocal = isLocalProvider(provider, config);
  if (config.localOnly && !isLocal) {
    throw new NoModel(
      `Local-only mode is on, so nothing is sent to ${info.name}. Choose a local model, or turn the mode off in Settings, under Providers.`,
      "local-only",
    );
  }
  if (adapter && !adapter.enabled) {
    throw new NoModel(
      `${info.name} is switched off. Switch it on in Settings, under Providers, or choose another model.`,
      "provider-off",
    );
  }
  const ownKey = adapter?.apiKey?.trim();
  // The key beside the adapters is a copy of the chat provider's and no other's.
  const key = ownKey || (provider === config.provider ? config.apiKey?.trim() : "") || "";
  if (info.keyHint && !key && !isLocal) {
    throw new NoModel(`No key is stored for ${info.name}. Enter it in Settings, under Providers.`);
  }
  return {
    provider,
    modelName,
    pin: joinModelPin(provider, modelName),
    info,
    adapter: adapter ?? {},
    address: providerAddress(provider, config),
    key,
    isLocal,
  };
}

function providerOf(config: AIConfig | null): string {
  return !config?.provider || config.provider === "gemini-default" ? "google" : config.provider;
}

function chatModel(config: AIConfig & { provider: string }): { provider: string; modelName: string | null } {
  return (
    parseModelPin(config.modelName, config.provider, config) ??
    resolveTierModel(config, "fast", config.provider)
  );
}
