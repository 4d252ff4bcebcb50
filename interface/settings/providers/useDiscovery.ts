/*
 * Fetches a provider's model list through the host bridge and puts it into the settings draft,
 * together with the time it arrived. The hook's own state tells only whether a request runs and
 * what went wrong last; a new request clears the problem before it asks.
 */
import { useState } from "react";
import { providerAddress, providerInfo } from "../../../bridge/rules/models/providers";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { listingOf } from "../../shared/models";
import { useDraft } from "../draft/useDraft";
import type { ProviderEntry } from "./providerRows";

/** Asks a provider which models it offers, with the key and the address as they are typed now. */
export function useDiscovery({ id, name, keyless, local }: ProviderEntry) {
  const { config, changeAdapter } = useDraft();
  const [isRunning, setIsRunning] = useState(false);
  const [problem, setProblem] = useState("");

  async function discover(): Promise<void> {
    const { apiKey } = config.adapters?.[id] ?? {};
    // Spaces alone count as no key. Keyless and local providers skip this check.
    if (!keyless && !local && !apiKey?.trim()) return setProblem("Enter your key first.");
    setIsRunning(true);
    setProblem("");
    try {
      const baseUrl = providerAddress(id, config) ?? undefined;
      const api = providerInfo(id, config)?.api;
      const models = await bridge().listProviderModels?.({ provider: id, apiKey, baseUrl, api });
      // An empty list and a bridge without this call both end in the message below, and the draft
      // stays as it was.
      if (models?.length) {
        const cachedModels = models.map(listingOf);
        changeAdapter(id, (adapter) => ({ ...adapter, cachedModels, cachedAt: Date.now() }));
      } else {
        setProblem(`${name} lists no models. Add the one you want by its name.`);
      }
    } catch (error) {
      setProblem(messageOf(error));
    }
    setIsRunning(false);
  }

  return { isRunning, problem, discover };
}
