import type { Outcome, Remover } from "./outcome";

export type ProviderApi = "google-genai" | "anthropic-messages" | "openai-completions" | "ollama";

/** The user's settings for one provider. */
export interface ProviderAdapter {
  enabled?: boolean;
  apiKey?: string;
  baseUrl?: string;
  ollamaUrl?: string;
  modelName?: string;
  reasoningModelName?: string;
  fastModelName?: string;
  liteModelName?: string;
  pinnedModels?: string[];
  cachedModels?: ModelListing[];
  /** Milliseconds since the epoch. */
  cachedAt?: number;
  /** Only on providers that the user added. */
  catalog?: {
    name: string;
    api: ProviderApi;
    baseUrl: string;
    prefixCaching?: "fixed" | "incremental";
    keyHint?: string | null;
  };
  numCtx?: number;
  preLaunchCommand?: string;
  enableThinking?: boolean;
  embedModel?: string;
}

export interface ModelListing {
  id: string;
  name: string;
}

/** The assistant's configuration. Holds keys: it is never logged. An absent field means not set. */
export interface AIConfig {
  provider?: string;
  modelName?: string;
  apiKey?: string;
  baseURL?: string;
  adapters?: Record<string, ProviderAdapter>;
  localOnly?: boolean;
  managedCatalog?: {
    models: { model: string; tasks?: string[]; kind?: string; default_for?: string[]; sort?: number }[];
  };
  reasoningModelName?: string;
  fastModelName?: string;
  liteModelName?: string;
  taskModels?: Record<string, string>;
  taskTiers?: Record<string, string>;
  roleModels?: Record<string, string>;
  roleTiers?: Record<string, string>;
  visionProvider?: string;
  visionModelName?: string;
  embeddingProvider?: string;
  pauseBackgroundIndexing?: boolean;
  semanticScholarKey?: string;
  wolframAppId?: string;
  githubToken?: string;
}

export interface TurnAttachment {
  path: string;
  name: string;
  /** "inline" travels as the file, "text" as its text. */
  mode: "inline" | "text";
}

export interface TurnMessage {
  role: "user" | "assistant" | "system";
  content: string;
  sdkHistory?: unknown[];
  images?: string[];
  attachments?: TurnAttachment[];
}

export interface TurnRequest {
  messages: TurnMessage[];
  systemInstruction?: string;
  projectId: string;
  chatId: string;
  projectDir: string;
  /** Every file that is pinned to the question, also those whose text stands in the instruction. */
  pinned?: string[];
  /** Counts every user message of the transcript from 1, also those before a cleared context. */
  turn?: number;
  selectedPaperIds?: string[];
  paperFocusLevels?: Record<string, string>;
}

export interface EquationProvenance {
  kind: "derived" | "quoted" | "stated" | "unaccounted";
  status: string;
  source?: string;
  note?: string;
}

export interface DerivationNode {
  id: number;
  label: string;
  /** A starting point, not derived. */
  base?: boolean;
  kind: string;
  via?: string;
  status: string;
  implicit?: boolean;
  parents: number[];
  children: number[];
  checks?: { label: string; status: string }[];
  equations?: string[];
  note?: string;
  latex?: string;
}

export interface DerivationGraph {
  nodes: DerivationNode[];
  edges: { from: number; to: number; via?: string; implicit?: boolean }[];
  counts: { results: number; base: number; approximations: number; failed: number; implicit: number };
}

export interface TurnAnswer {
  text?: string;
  error?: string;
  /** The settings keep every model from answering; the user can change them. */
  refusalReason?: "local-only" | "provider-off" | "no-key" | "no-model";
  /** Returned unchanged with the next turn. */
  sdkHistory?: unknown[];
  /** Keyed "T<turn>.<k>". */
  equationProvenance?: Record<string, EquationProvenance>;
  derivationGraph?: DerivationGraph;
}

export type EditorAssistRequest = {
  task: "fix" | "edit" | "generate" | "explain" | "ink";
  language?: string;
  fileName?: string;
  filePath?: string;
  pane: "latex" | "code";
  code?: string;
  errorLog?: string;
  previousAttempt?: string;
  instruction?: string;
  selection?: string;
  kind?: string;
  window?: string;
  pdfText?: string;
  hasBox?: boolean;
  slide?: boolean;
  images?: string[];
};

export interface TokenUsage {
  promptTokenCount?: number;
  cachedContentTokenCount?: number;
  candidatesTokenCount?: number;
  thoughtsTokenCount?: number;
}

export interface UsageTotals {
  input: number;
  cached: number;
  output: number;
  calls: number;
}

export interface AssistantBridge {
  /** Null only when none was ever stored; an unreadable store rejects, so that no default replaces it. */
  loadAIConfig(): Promise<AIConfig | null>;
  saveAIConfig(config: AIConfig, projectId?: string): Promise<boolean>;
  /** Runs one turn and answers when it has ended; no piece follows the answer. */
  geminiChatStream(request: TurnRequest): Promise<TurnAnswer>;
  onAiChatChunk(callback: (text: string) => void): Remover;
  /** One plain answer without tools. */
  geminiChat(messages: { role: string; content: string }[]): Promise<{ text?: string; error?: string }>;
  /** Answers only when nothing more of the stopped turn can arrive. */
  stopAiGeneration(): Promise<void>;
  listProviderModels(request: {
    provider: string;
    apiKey?: string;
    baseUrl?: string;
    /** How to speak to a provider that is not saved yet. */
    api?: ProviderApi;
  }): Promise<ModelListing[]>;
  checkModelPin(pin: string): Promise<{ ok: boolean; reason?: string }>;
  aiEditorAssist(request: EditorAssistRequest): Promise<{
    success: boolean;
    text?: string;
    note?: string;
    unchanged?: boolean;
    modelName?: string;
    error?: string;
  }>;
  detectLocalProviders(): Promise<{
    providers: {
      id: string;
      name: string;
      baseUrl: string;
      running: boolean;
      models: string[];
      sharedWith: string[];
    }[];
  }>;
  getAiUsageSummary(): Promise<
    Outcome<{
      message?: string;
      today: UsageTotals;
      month: UsageTotals;
      byModel: (UsageTotals & { provider: string; model_name: string })[];
    }>
  >;
  onAiTokenUsage(callback: (usage: TokenUsage) => void): Remover;
}
