/*
 * Turns the built-in catalog and the stored adapters into the entries that the settings show.
 * `buildProviderRows` joins both sources, and the other two functions start from its result:
 * `sortedRows` orders it for the page, and `pinnedModelGroups` reduces it to the providers with
 * pinned models. Nothing is cached, so the result follows the adapters passed in.
 */
import type { ProviderAdapter } from "../../../bridge/assistant";
import {
  isBuiltIn,
  isLocalProvider,
  LOCAL_EMBEDDER,
  PROVIDER_CATALOG,
} from "../../../bridge/rules/models/providers";

type Adapters = Record<string, ProviderAdapter>;

/** A provider as the settings list it. */
export interface ProviderEntry {
  id: string;
  name: string;
  desc: string;
  /** Added by the user. */
  custom: boolean;
  /** Needs no key. */
  keyless: boolean;
  local: boolean;
}

/**
 * `provider` is the id, `name` the text to show, and `models` holds pinned model ids.
 */
export interface ModelGroup {
  provider: string;
  name: string;
  models: string[];
}

/**
 * Keyed by provider id. A catalog entry without a text here still gets a row, with an empty
 * description.
 */
const providerCards: Readonly<Record<string, string>> = {
  google: "Powerful multimodal models with large context windows.",
  anthropic: "Claude models with high reasoning and safety.",
  openai: "GPT-5, o-series, and every OpenAI-compatible endpoint.",
  deepseek: "DeepSeek chat and reasoning models. Discounts a repeated prefix.",
  openrouter: "One key, most models. Routed, so prefix caching is not assumed.",
  groq: "Very fast inference for open-weight models.",
  mistral: "Mistral and Codestral, hosted in the EU.",
  xai: "Grok models.",
  together: "Open-weight models, hosted.",
  fireworks: "Open-weight models, hosted.",
  ollama: "Private, offline local models running on your hardware.",
  lmstudio: "A local LM Studio server on this machine. Download models in LM Studio, then start its server.",
  llamacpp: "llama.cpp's llama-server on this machine — any GGUF model, CPU or GPU.",
  jan: "Jan's local API server on this machine.",
  mlx: "mlx_lm.server on a Mac with Apple silicon — fast local models on the GPU.",
  vllm: "A vLLM server on this machine (a Linux box with an NVIDIA GPU, usually).",
  localai: "A LocalAI server on this machine.",
  koboldcpp: "KoboldCpp on this machine — one file, any GGUF model.",
  gpt4all: "GPT4All's local API server on this machine (enable it in GPT4All's settings).",
};

/** The built-in providers, then those that the user added. */
export function buildProviderRows(adapters: Adapters): ProviderEntry[] {
  // Built from the catalog and not from the adapters, so a provider that was never configured is
  // listed too. Only a `keyHint` of exactly null marks it as keyless.
  const builtIn = Object.entries(PROVIDER_CATALOG).map(([id, { name, keyHint, local }]) => ({
    id,
    name,
    desc: providerCards[id] ?? "",
    custom: false,
    keyless: keyHint === null,
    local: local === true,
  }));
  // Built-in ids are left out because the list above already has them, and a second entry would
  // repeat the id that the page uses as React key. The embedder and adapters without a `catalog`
  // get no row either. `||` makes an empty name fall back to the id.
  const custom = Object.entries(adapters).flatMap(([id, { catalog }]) =>
    id === LOCAL_EMBEDDER || isBuiltIn(id) || !catalog
      ? []
      : [
          {
            id,
            name: catalog.name || id,
            desc: `${catalog.api || "openai-completions"} · ${catalog.baseUrl || "no base URL set"}`,
            custom: true,
            keyless: false,
            local: isLocalProvider(id, { adapters }),
          },
        ],
  );
  return [...builtIn, ...custom];
}

/** Those in use first, and of them the local ones. `unused` names the others. */
export function sortedRows(adapters: Adapters, unused: ReadonlySet<string>): ProviderEntry[] {
  // Gives 0 for local and in use, 1 for cloud and in use, 2 for local and unused, 3 for cloud and
  // unused. Being in use weighs 2, so it outranks being local.
  const rank = ({ id, local }: ProviderEntry): number => (unused.has(id) ? 2 : 0) + (local ? 0 : 1);
  // The sort is stable, so providers of equal rank keep the catalog's order, with the user's own
  // after the built-in ones.
  return buildProviderRows(adapters).toSorted((one, other) => rank(one) - rank(other));
}

/** The pinned models that the settings offer for a job, by provider. */
export function pinnedModelGroups(adapters: Adapters, localOnly = false): ModelGroup[] {
  // With `localOnly` set, and pins stored for both groq and ollama, only the ollama group comes
  // back. Providers without pins are dropped, so no group is ever empty.
  return buildProviderRows(adapters)
    .filter(({ local }) => local || !localOnly)
    .map(({ id, name }) => ({ provider: id, name, models: adapters[id]?.pinnedModels ?? [] }))
    .filter(({ models }) => models.length > 0);
}
