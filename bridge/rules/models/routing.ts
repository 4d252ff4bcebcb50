/*
 * Turns an AI configuration into a provider and a model name, for a tier, for chat or for a fixed
 * job. Nothing is kept between calls: each resolver reads the configuration it is given and takes
 * the first rule that yields a result. Jobs try the managed catalogue, then their own pin, their
 * chosen tier and the older vision model, and end at the tier rules. Those go from pin to adapter
 * setting to defaults. The model name can still come out null, so callers must handle that.
 */
import type { AIConfig } from "../../assistant";
import { parseModelPin } from "./pins";
import { MANAGED_PROVIDER } from "./providers";

/** Which model does which work: three tiers of models, and four fixed jobs that follow them. */

export const MODEL_TIERS = ["reasoning", "fast", "lite"] as const;
export type ModelTier = (typeof MODEL_TIERS)[number];

/**
 * These field names are looked up both on the configuration itself and on a provider's adapter
 * entry, so one table serves both.
 */
export const TIER_MODEL_FIELDS = Object.freeze({
  reasoning: "reasoningModelName",
  fast: "fastModelName",
  lite: "liteModelName",
} as const);

type TierDefaults = Readonly<Record<ModelTier, string>>;

/**
 * The type promises an entry for google alone; a lookup by another provider name may give
 * undefined and needs optional chaining.
 */
export const DEFAULT_TIER_MODELS: { readonly google: TierDefaults } & Readonly<
  Record<string, TierDefaults | undefined>
> = Object.freeze({
  google: Object.freeze({
    reasoning: "gemini-3.1-pro-preview",
    fast: "gemini-2.5-flash",
    lite: "gemini-3.1-flash-lite",
  }),
});

export type ModelTask = "editor" | "transcription" | "handwriting" | "vision";

/**
 * A job that is missing here is treated as "fast" by resolveTaskModel.
 */
export const TASK_DEFAULT_TIERS: Readonly<Record<ModelTask, ModelTier>> = Object.freeze({
  editor: "fast",
  transcription: "lite",
  handwriting: "fast",
  vision: "reasoning",
});

/** They still follow the one vision model that older configurations chose. */
const VISION_TASKS: readonly string[] = ["vision", "handwriting"];

export interface TierModel {
  provider: string;
  /** Null when the provider has no model for the tier. */
  modelName: string | null;
  /**
   * False for the adapter and default rules; a pin brings its own value.
   */
  qualified: boolean;
  source: "pin" | "adapter" | "default";
}

export interface ResolvedModel {
  provider: string;
  modelName: string | null;
  /**
   * "vision" is no tier: it appears when visionModelName decided.
   */
  tier: ModelTier | "vision";
  /** A model was chosen for the job itself, not for a tier. */
  pinned: boolean;
  /**
   * Absent when taskModels or visionModelName decided.
   */
  qualified?: boolean;
  /** The rule that decided. */
  source: string;
}

type ManagedModel = NonNullable<AIConfig["managedCatalog"]>["models"][number];

/**
 * A missing sort counts as 100, so sorts of 120, none and 20 pick the 20, then the one without.
 * The sort works on a copy and is stable: ties go to the entry listed first. An empty list gives
 * null.
 */
function lowestSorted(models: ManagedModel[]): string | null {
  return models.toSorted((a, b) => (a.sort ?? 100) - (b.sort ?? 100))[0]?.model ?? null;
}

function managedModels(config: AIConfig): ManagedModel[] {
  const models = config.managedCatalog?.models;
  // Entries without a model name go here, so that lowestSorted cannot pick a nameless one.
  return Array.isArray(models) ? models.filter((entry) => entry.model) : [];
}

export function managedTierModel(config: AIConfig, tier: ModelTier): string | null {
  return lowestSorted(
    managedModels(config).filter(
      (entry) =>
        entry.kind === "agent" && Array.isArray(entry.default_for) && entry.default_for.includes(tier),
    ),
  );
}

export function pickManagedModel(config: AIConfig, task: string): string | null {
  const models = managedModels(config);
  const forTask = models.filter((entry) => entry.tasks?.includes(task));
  // Entries of kind "latex" stand in for handwriting when no entry lists that job itself.
  const forLatex = task === "handwriting" ? models.filter((entry) => entry.kind === "latex") : [];
  return lowestSorted(forTask.length > 0 ? forTask : forLatex);
}

/** What a provider uses for a tier when nothing is chosen. */
export function tierDefaultModel(config: AIConfig, provider: string, tier: ModelTier): string | null {
  const field = TIER_MODEL_FIELDS[tier];
  const pin = parseModelPin(config[field], provider, config);
  const adapter = config.adapters?.[provider];
  // The operator is || and not ??, so an empty string falls through to the next rule like null
  // does. A pin that names a different provider is passed over, since the question here is what
  // this provider uses.
  return (
    (pin?.provider === provider ? pin.modelName : null) ||
    adapter?.[field] ||
    DEFAULT_TIER_MODELS[provider]?.[tier] ||
    (provider === MANAGED_PROVIDER ? managedTierModel(config, tier) : null) ||
    adapter?.modelName ||
    null
  );
}

export function resolveTierModel(config: AIConfig, tier: ModelTier, chosen?: string): TierModel {
  const provider = chosen || config.provider || "google";
  const field = TIER_MODEL_FIELDS[tier];
  const pin = parseModelPin(config[field], provider, config);
  // The pin's own provider is returned, which may differ from the one asked for.
  if (pin) return { ...pin, source: "pin" };
  const own = config.adapters?.[provider]?.[field]?.trim();
  if (own) return { provider, modelName: own, qualified: false, source: "adapter" };
  return {
    provider,
    modelName: tierDefaultModel(config, provider, tier),
    qualified: false,
    source: "default",
  };
}

export function usesManagedProviderForTask(config: AIConfig, task: string, provider: string): boolean {
  const pin = parseModelPin(config.taskModels?.[task], provider, config);
  // A qualified pin settles the provider by itself; an unqualified one leaves the given provider
  // in force.
  if (pin?.qualified) return pin.provider === MANAGED_PROVIDER;
  // The older vision model counts only while the job has neither a pin nor a tier of its own. With
  // provider "google" and visionProvider set to the managed one, handwriting then counts as
  // managed although chat does not.
  const followsVision =
    VISION_TASKS.includes(task) && !pin && !config.taskTiers?.[task] && config.visionModelName;
  return (followsVision ? config.visionProvider || provider : provider) === MANAGED_PROVIDER;
}

/** The model that conversations run on: the chosen one, else the provider's for the fast tier. */
export function resolveChatModel(config: AIConfig): { provider: string; modelName: string | null } {
  const provider = config.provider || "google";
  return parseModelPin(config.modelName, provider, config) ?? resolveTierModel(config, "fast", provider);
}

/** The model that a fixed job runs on, and by which rule. */
export function resolveTaskModel(config: AIConfig, task: string, chosen?: string): ResolvedModel {
  const provider = chosen || config.provider || "google";
  const defaultTier = (TASK_DEFAULT_TIERS as Record<string, ModelTier | undefined>)[task] ?? "fast";
  // Searching the known tiers turns an unknown configured value into undefined, so the default
  // tier applies.
  const chosenTier = MODEL_TIERS.find((tier) => tier === config.taskTiers?.[task]);

  // Null when the catalogue has nothing for the job; the rules below then decide.
  const managed = usesManagedProviderForTask(config, task, provider) ? pickManagedModel(config, task) : null;
  if (managed) {
    return {
      provider: MANAGED_PROVIDER,
      modelName: managed,
      tier: defaultTier,
      pinned: true,
      qualified: true,
      source: "catalog",
    };
  }
  const pin = parseModelPin(config.taskModels?.[task], provider, config);
  if (pin) {
    return {
      provider: pin.provider,
      modelName: pin.modelName,
      tier: chosenTier ?? defaultTier,
      pinned: true,
      source: "taskModels",
    };
  }
  if (chosenTier) {
    const resolved = resolveTierModel(config, chosenTier, provider);
    // The source keeps both steps: "lite" chosen for the editor, with provider "google" and no pin
    // or adapter setting, gives "taskTiers:default".
    return { ...resolved, tier: chosenTier, pinned: false, source: `taskTiers:${resolved.source}` };
  }
  if (VISION_TASKS.includes(task) && config.visionModelName) {
    return {
      provider: config.visionProvider || provider,
      modelName: config.visionModelName,
      tier: "vision",
      pinned: true,
      source: "visionModelName",
    };
  }
  return { ...resolveTierModel(config, defaultTier, provider), tier: defaultTier, pinned: false };
}
