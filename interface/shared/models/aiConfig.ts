import { create } from "zustand";
import type { AIConfig } from "../../../bridge/assistant";
import { joinModelPin } from "../../../bridge/rules/models/pins";
import { adapterFor } from "../../../bridge/rules/models/providers";
import { bridge } from "../bridge/bridge";

/**
 * The assistant's configuration as the host last gave it; null until it has been read. It holds keys: it
 * is neither logged nor kept in the page's storage.
 */
export const useAIConfig = create<AIConfig | null>(() => null);

/** Reads it from the host. Rejects when it cannot be read; what is known stays then. */
export function readAIConfig(): Promise<AIConfig> {
  return inTurn(async () => adopt(await load()));
}

/**
 * Changes the stored configuration and saves it. The change is made to what the host holds now, so that
 * it takes back nothing that another window has saved; one that cannot be read is left alone, and this
 * rejects.
 */
export function changeAIConfig(change: (stored: AIConfig) => AIConfig): Promise<AIConfig> {
  return inTurn(async () => {
    const next = change(await load());
    if ((await bridge().saveAIConfig?.(next)) !== true) {
      throw new Error("The assistant's settings could not be saved.");
    }
    return adopt(next);
  });
}

/** The same with another model for conversations. */
export function withChatModel(config: AIConfig, provider: string, modelName: string): AIConfig {
  // With its provider: the names of some models begin with the name of another one.
  const pin = joinModelPin(provider, modelName);
  return { ...config, provider, modelName: pin, apiKey: adapterFor(config, provider)?.apiKey };
}

async function load(): Promise<AIConfig> {
  const { loadAIConfig } = bridge();
  if (!loadAIConfig) throw new Error("The assistant is not available here.");
  return (await loadAIConfig()) ?? {};
}

/** What has not changed keeps its identity, so that nothing is drawn again for it. */
function adopt(config: AIConfig): AIConfig {
  const known = useAIConfig.getState();
  if (known && JSON.stringify(known) === JSON.stringify(config)) return known;
  useAIConfig.setState(config, true);
  return config;
}

let last: Promise<unknown> = Promise.resolve();

/** One after another, so that no answer replaces a newer one. */
function inTurn<Answer>(work: () => Promise<Answer>): Promise<Answer> {
  const run = last.then(work, work);
  last = run;
  return run;
}
