import type { AIConfig, ProviderAdapter, TurnAnswer } from "../../bridge/assistant";
import { joinModelPin } from "../../bridge/rules/models/pins";
import {
  adapterFor,
  isLocalProvider,
  providerAddress,
  providerInfo,
  providerKey,
  providerRefusal,
  type ProviderInfo,
  type ProviderRefusal,
} from "../../bridge/rules/models/providers";
import { resolveChatModel, resolveTaskModel, type ModelTask } from "../../bridge/rules/models/routing";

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
    readonly reason: TurnAnswer["refusalReason"],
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

const REFUSALS: Record<ProviderRefusal, (name: string) => string> = {
  "local-only": (name) =>
    `Local-only mode is on, so nothing is sent to ${name}. Choose a local model, or turn the mode off in Settings, under Providers.`,
  "provider-off": (name) =>
    `${name} is switched off. Switch it on in Settings, under Providers, or choose another model.`,
  "no-key": (name) => `No key is stored for ${name}. Enter it in Settings, under Providers.`,
};

/** The model for a purpose. Throws `NoModel` when there is none that may be used. */
export function chooseModel(stored: AIConfig | null, purpose: Purpose): ChosenModel {
  const config = { ...stored, provider: stored?.provider || "google" };
  const { provider, modelName } =
    purpose === "chat" ? resolveChatModel(config) : resolveTaskModel(config, purpose);
  const info = providerInfo(provider, config);
  if (!info || !modelName) throw new NoModel(`No model is set up for this. ${PLACE[purpose]}`, "no-model");
  const refusal = providerRefusal(provider, config);
  if (refusal) throw new NoModel(REFUSALS[refusal](info.name), refusal);
  return {
    provider,
    modelName,
    pin: joinModelPin(provider, modelName),
    info,
    adapter: adapterFor(config, provider) ?? {},
    address: providerAddress(provider, config),
    key: providerKey(provider, config),
    isLocal: isLocalProvider(provider, config),
  };
}
