import type { AIConfig, ProviderAdapter, ProviderApi } from "../../assistant";

/** What a provider's id stands for. */
export interface ProviderInfo {
  name: string;
  api: ProviderApi;
  baseUrl: string | null;
  /** How much of a repeated prompt the provider gives at a discount. */
  prefixCaching: "fixed" | "incremental";
  /** The environment variable that usually holds the key; null for a provider that needs none. */
  keyHint: string | null;
  /** Runs on the user's own computer, unless its address says otherwise. */
  local?: boolean;
  custom?: boolean;
  legacy?: boolean;
}

export const PROVIDER_API_KINDS: readonly ProviderApi[] = [
  "google-genai",
  "anthropic-messages",
  "openai-completions",
  "ollama",
];

/** A gateway whose models the host lists in `managedCatalog`. It has no row and is never offered. */
export const MANAGED_PROVIDER = "quillmar";
/** The built-in embedder. It answers no questions. */
export const LOCAL_EMBEDDER = "transformers";

function hosted(name: string, baseUrl: string, keyHint: string): ProviderInfo {
  return { name, api: "openai-completions", baseUrl, prefixCaching: "fixed", keyHint };
}

function local(name: string, port: number): ProviderInfo {
  return {
    name,
    api: "openai-completions",
    baseUrl: `http://localhost:${port}/v1`,
    prefixCaching: "fixed",
    keyHint: null,
    local: true,
  };
}

/** In the order in which providers are listed everywhere. */
export const PROVIDER_CATALOG: Readonly<Record<string, ProviderInfo>> = Object.freeze({
  google: {
    name: "Google Gemini",
    api: "google-genai",
    baseUrl: null,
    prefixCaching: "fixed",
    keyHint: "GEMINI_API_KEY",
  },
  anthropic: {
    name: "Anthropic",
    api: "anthropic-messages",
    baseUrl: "https://api.anthropic.com/v1",
    prefixCaching: "incremental",
    keyHint: "ANTHROPIC_API_KEY",
  },
  openai: {
    ...hosted("OpenAI", "https://api.openai.com/v1", "OPENAI_API_KEY"),
    prefixCaching: "incremental",
  },
  deepseek: {
    ...hosted("DeepSeek", "https://api.deepseek.com/v1", "DEEPSEEK_API_KEY"),
    prefixCaching: "incremental",
  },
  openrouter: hosted("OpenRouter", "https://openrouter.ai/api/v1", "OPENROUTER_API_KEY"),
  groq: hosted("Groq", "https://api.groq.com/openai/v1", "GROQ_API_KEY"),
  mistral: hosted("Mistral", "https://api.mistral.ai/v1", "MISTRAL_API_KEY"),
  xai: hosted("xAI", "https://api.x.ai/v1", "XAI_API_KEY"),
  together: hosted("Together AI", "https://api.together.xyz/v1", "TOGETHER_API_KEY"),
  fireworks: hosted("Fireworks", "https://api.fireworks.ai/inference/v1", "FIREWORKS_API_KEY"),
  ollama: { ...local("Ollama (local)", 11434), api: "ollama", baseUrl: "http://localhost:11434" },
  lmstudio: local("LM Studio (local)", 1234),
  llamacpp: local("llama.cpp server (local)", 8080),
  jan: local("Jan (local)", 1337),
  mlx: local("MLX LM server (local, Apple silicon)", 8080),
  vllm: local("vLLM (local)", 8000),
  localai: local("LocalAI (local)", 8080),
  koboldcpp: local("KoboldCpp (local)", 5001),
  gpt4all: local("GPT4All (local)", 4891),
} satisfies Record<string, ProviderInfo>);

export function isBuiltIn(id: string): boolean {
  return Object.hasOwn(PROVIDER_CATALOG, id);
}

/** Null for an id that nothing knows. */
export function providerInfo(id: string, config?: AIConfig | null): ProviderInfo | null {
  if (id === "") return null;
  if (isBuiltIn(id)) return PROVIDER_CATALOG[id] ?? null;
  const adapter = config?.adapters?.[id];
  if (adapter?.catalog) {
    const { name, api, baseUrl, prefixCaching, keyHint } = adapter.catalog;
    return {
      name: name || id,
      api: PROVIDER_API_KINDS.includes(api) ? api : "openai-completions",
      baseUrl: baseUrl || null,
      prefixCaching: prefixCaching === "incremental" ? "incremental" : "fixed",
      keyHint: keyHint ?? null,
      custom: true,
    };
  }
  if (id !== "openai-compatible") return null;
  return {
    name: "OpenAI-compatible endpoint",
    api: "openai-completions",
    baseUrl: adapter?.baseUrl || config?.baseURL || null,
    prefixCaching: "fixed",
    keyHint: null,
    legacy: true,
  };
}

/** The user's settings for a provider. Google's may be stored under an older name. */
export function adapterFor(config: AIConfig | null | undefined, id: string): ProviderAdapter | undefined {
  const adapters = config?.adapters;
  return adapters?.[id] ?? (id === "google" ? adapters?.gemini : undefined);
}

/** The ids that may stand before the slash of a model pin. */
export function knownProviderIds(config?: AIConfig | null): Set<string> {
  const ids = new Set([...Object.keys(PROVIDER_CATALOG), ...Object.keys(config?.adapters ?? {})]);
  ids.delete(LOCAL_EMBEDDER);
  return ids;
}

/** Where requests to a provider go: the user's address for it, else its own. */
export function providerAddress(id: string, config?: AIConfig | null): string | null {
  const adapter = config?.adapters?.[id];
  return adapter?.baseUrl || adapter?.ollamaUrl || providerInfo(id, config)?.baseUrl || null;
}

/** Whether what is sent to a provider stays on this computer. Its address decides, not its kind. */
export function isLocalProvider(id: string, config?: AIConfig | null): boolean {
  if (id === LOCAL_EMBEDDER) return true;
  const info = providerInfo(id, config);
  if (!info) return false;
  const address = providerAddress(id, config);
  return address ? isLoopbackUrl(address) : info.local === true;
}

export function isLoopbackUrl(url: string): boolean {
  if (!URL.canParse(url)) return false;
  const host = new URL(url).hostname.toLowerCase().replace(/^\[|\]$/g, "");
  return (
    host === "localhost" ||
    host.endsWith(".localhost") ||
    host === "::1" ||
    /^127\.\d{1,3}\.\d{1,3}\.\d{1,3}$/.test(host)
  );
}

/** The key that goes to a provider. The one beside the adapters is a copy of the chat provider's and no other's. */
export function providerKey(id: string, config: AIConfig): string {
  return plainKey(adapterFor(config, id)?.apiKey) || (id === config.provider ? plainKey(config.apiKey) : "");
}

/** A key without blanks and invisible signs, which come along when one is copied and fit into no request. */
export function plainKey(key = ""): string {
  return key.replace(/[^\x21-\x7e]/g, "");
}

export type ProviderRefusal = "local-only" | "provider-off" | "no-key";

/** What keeps a provider from being asked as things are set up. */
export function providerRefusal(id: string, config: AIConfig): ProviderRefusal | null {
  const isLocal = isLocalProvider(id, config);
  const adapter = adapterFor(config, id);
  if (config.localOnly && !isLocal) return "local-only";
  if (adapter && !adapter.enabled) return "provider-off";
  if (providerInfo(id, config)?.keyHint && !isLocal && !providerKey(id, config)) return "no-key";
  return null;
}

/** Whether the configuration names a provider that can answer. */
export function hasUsableModelConfig(config: AIConfig | null | undefined): boolean {
  if (!config) return false;
  const id = config.provider || "google";
  if (isBuiltIn(id) && PROVIDER_CATALOG[id]?.keyHint === null) return true;
  if (isLocalProvider(id, config)) return true;
  return [config.adapters?.[id]?.apiKey, config.apiKey].some((key) => key?.trim());
}
