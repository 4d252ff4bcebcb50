import { create } from "zustand";
import type { AIConfig } from "../../../bridge/assistant";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { notice } from "../../shared/notices";

/** The assistant's configuration as the host keeps it. The default stands until it has arrived. */
export const useAIConfig = create<AIConfig>(() => ({
  provider: "gemini-default",
  modelName: "gemini-3-flash-preview",
}));

/** Takes a configuration that somebody else has saved. */
export function adoptAIConfig(config: AIConfig): void {
  useAIConfig.setState(config, true);
}

export function updateAIConfig(config: AIConfig): void {
  adoptAIConfig(config);
  void save(config);
}

async function save(config: AIConfig): Promise<void> {
  try {
    if ((await bridge().saveAIConfig?.(config)) !== false) return;
    notice("The assistant's settings could not be saved.");
  } catch (error) {
    notice(`The assistant's settings could not be saved. ${messageOf(error)}`);
  }
}
