/*
 * Checks how a configuration is turned into the provider and model that serve a request. The first
 * group covers what is known of a provider, whether its address is on this computer and whether it
 * can answer. The second splits pins into provider and model, which depends on the provider ids
 * known from the first. The third follows tiers and tasks to a model, and also compares `source`,
 * which tells which setting decided.
 */
import { describe, expect, it } from "vitest";
import type { AIConfig } from "../../assistant";
import { parseModelPin, pinToProviderModel } from "./pins";
import {
  hasUsableModelConfig,
  isLocalProvider,
  isLoopbackUrl,
  knownProviderIds,
  providerInfo,
} from "./providers";
import { resolveTaskModel, resolveTierModel } from "./routing";

/**
 * The empty name and the unknown API are deliberate: they must fall back to the id "lab-box" and
 * to "openai-completions". The cast gets "odd" past the type check.
 */
const lab: AIConfig = {
  adapters: {
    "lab-box": { catalog: { name: "", api: "odd" as "ollama", baseUrl: "http://127.0.0.1:9/v1" } },
  },
};

describe("providers", () => {
  it("describes what the user added, and nothing that it does not know", () => {
    expect(providerInfo("lab-box", lab)).toMatchObject({
      name: "lab-box",
      api: "openai-completions",
      prefixCaching: "fixed",
      custom: true,
    });
    expect(providerInfo("openai-compatible", { baseURL: "http://a/v1" })?.baseUrl).toBe("http://a/v1");
    // "constructor" exists on every plain object, so it gives null only because the catalog is
    // asked for its own keys.
    for (const id of ["", "gemini-default", "quillmar", "constructor"]) expect(providerInfo(id)).toBeNull();
    expect(knownProviderIds({ adapters: { transformers: {}, quillmar: {} } })).not.toContain("transformers");
  });

  it.each<[string, AIConfig, boolean]>([
    ["openai", { adapters: { openai: { baseUrl: "http://127.0.0.1:1/v1" } } }, true],
    ["ollama", { adapters: { ollama: { ollamaUrl: "http://192.168.1.4:11434" } } }, false],
    ["ollama", {}, true],
    ["google", {}, false],
    ["lab-box", lab, true],
  ])("%s with %j stays on this computer: %s", (id, config, expected) => {
    expect(isLocalProvider(id, config)).toBe(expected);
  });

  // "localhost:11434" does parse as a URL, but with "localhost:" as its scheme and an empty host,
  // so it is not loopback.
  it.each([
    ["http://a.localhost:1", true],
    ["http://[::1]:1/v1", true],
    ["http://127.1.2.3", true],
    ["http://0.0.0.0", false],
    ["http://127.0.0.1.evil.org", false],
    ["localhost:11434", false],
    ["", false],
  ])("%j is loopback: %s", (url, expected) => expect(isLoopbackUrl(url)).toBe(expected));

  // A key of blanks counts as none. "ollama" passes because it needs no key, "lab-box" because its
  // address is loopback, and "xai" through the key beside the adapters.
  it.each<[AIConfig | null, boolean]>([
    [null, false],
    [{}, false],
    [{ adapters: { google: { apiKey: "  " } } }, false],
    [{ provider: "quillmar" }, false],
    [{ provider: "ollama" }, true],
    [{ ...lab, provider: "lab-box" }, true],
    [{ provider: "xai", apiKey: "k" }, true],
  ])("%j can answer: %s", (config, expected) => expect(hasUsableModelConfig(config)).toBe(expected));
});

describe("model pins", () => {
  // Only the first slash separates, so "openrouter/a/b" leaves "a/b" as the model. When the part
  // before it is no known provider, or either side is empty, the whole text becomes the model of
  // the default "xai".
  it.each([
    ["openai/gpt-5.4-mini", "openai", "gpt-5.4-mini", true],
    ["openrouter/a/b", "openrouter", "a/b", true],
    ["lab-box/m", "lab-box", "m", true],
    ["meta/llama", "xai", "meta/llama", false],
    ["transformers/x", "xai", "transformers/x", false],
    ["openai/", "xai", "openai/", false],
    ["/x", "xai", "/x", false],
  ])("%s", (pin, provider, modelName, qualified) => {
    expect(parseModelPin(pin, "xai", lab)).toEqual({ provider, modelName, qualified });
  });

  it("that name nothing are none", () => {
    for (const pin of ["", "  ", null, 3]) expect(parseModelPin(pin)).toBeNull();
    // Without a configuration "lab-box" is unknown, so the same pin that qualified above stays
    // whole and goes to "google".
    expect(pinToProviderModel("lab-box/m")).toEqual({ provider: "google", modelName: "lab-box/m" });
  });
});

describe("routing", () => {
  it.each<[AIConfig, string, string | null, string]>([
    [{}, "google", "gemini-2.5-flash", "default"],
    [{ fastModelName: "anthropic/claude-sonnet-4-6" }, "anthropic", "claude-sonnet-4-6", "pin"],
    [{ provider: "openai", adapters: { openai: { modelName: "m" } } }, "openai", "m", "default"],
    [{ provider: "deepseek" }, "deepseek", null, "default"],
  ])("the fast tier of %j is %s %s", (config, provider, modelName, source) => {
    expect(resolveTierModel(config, "fast")).toMatchObject({ provider, modelName, source });
  });

  const vision: AIConfig = { visionProvider: "xai", visionModelName: "eye" };
  // "late" stands first in the list but has sort 150, and "first" is still expected to win;
  // between "first" and "second", neither with a sort, the order of the list decides.
  const managed: AIConfig = {
    provider: "quillmar",
    managedCatalog: {
      models: [
        { model: "late", kind: "latex", sort: 150 },
        { model: "first", kind: "latex" },
        { model: "second", kind: "latex" },
        { model: "edits", tasks: ["editor"] },
      ],
    },
  };
  // The rows fix the precedence: a model set for the task beats both its tier and the catalog, a
  // tier beats `visionModelName`, and the tier "none" gives way to it again.
  it.each<[string, AIConfig, string, string]>([
    ["vision", vision, "eye", "visionModelName"],
    ["vision", { ...vision, taskTiers: { vision: "fast" } }, "gemini-2.5-flash", "taskTiers:default"],
    ["vision", { ...vision, taskTiers: { vision: "none" } }, "eye", "visionModelName"],
    ["editor", vision, "gemini-2.5-flash", "default"],
    ["editor", { taskModels: { editor: "xai/g" }, taskTiers: { editor: "lite" } }, "g", "taskModels"],
    ["editor", managed, "edits", "catalog"],
    ["handwriting", managed, "first", "catalog"],
    ["handwriting", { ...managed, taskModels: { handwriting: "xai/g" } }, "g", "taskModels"],
  ])("%s with %j runs on %s", (task, config, modelName, source) => {
    expect(resolveTaskModel(config, task)).toMatchObject({ modelName, source });
  });
});
