import { providerRefusal } from "../../../bridge/rules/models/providers";
import { resolveChatModel } from "../../../bridge/rules/models/routing";
import type { AIConfig } from "../../../bridge/assistant";
import { useAIConfig } from "./aiConfig";

/** The model that conversations run on; null while none can answer. */
export function chatModelOf(config: AIConfig): { provider: string; modelName: string } | null {
  const { provider, modelName } = resolveChatModel(config);
  return modelName && !providerRefusal(provider, config) ? { provider, modelName } : null;
}

/** The same for the present configuration; undefined until that has been read. */
export function useChatModel(): ReturnType<typeof chatModelOf> | undefined {
  const config = useAIConfig();
  return config ? chatModelOf(config) : undefined;
}
