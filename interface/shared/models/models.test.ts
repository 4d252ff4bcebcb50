/*
 * Runs list fetching and menu grouping against one shared configuration and a fixed clock. The
 * stub that answers for the providers records who was asked, so the order and the skipped ones can
 * be checked.
 */
import { expect, it, vi } from "vitest";
import type { AIConfig } from "../../../bridge/assistant";
import { groupModelOptions } from "./modelGroups";
import { discoverModels, MODEL_CACHE_TTL_MS, withModelLists } from "./modelLists";

const NOW = 1_800_000_000_000;
/**
 * Exactly as old as the limit, which already counts as stale since the age must be below it;
 * anthropic's list is one millisecond younger and is still served.
 */
const old = { cachedModels: [{ id: "old", name: "Old" }], cachedAt: NOW - MODEL_CACHE_TTL_MS };
const config: AIConfig = {
  adapters: {
    google: { enabled: true, apiKey: "g", ...old, pinnedModels: ["Models/OLD", "typed"] },
    anthropic: { enabled: true, apiKey: "a", ...old, cachedAt: NOW - MODEL_CACHE_TTL_MS + 1 },
    openai: { enabled: false, apiKey: "o", pinnedModels: ["gpt"] },
    xai: { enabled: true },
    mistral: { enabled: true, apiKey: "m", ...old },
  },
};

it("asks only for lists that are missing or old, and keeps what a silent provider had", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const asked: string[] = [];
  const lists = await discoverModels(
    config,
    async ({ provider }) => {
      asked.push(provider);
      if (provider === "mistral") throw new Error("It does not answer.");
      return [{ id: "new", name: "New" }];
    },
    NOW,
  );
  expect(asked).toEqual(["google", "mistral"]);
  const next = withModelLists(config, lists);
  expect(next.adapters?.google).toMatchObject({ apiKey: "g", cachedModels: [{ id: "new" }], cachedAt: NOW });
  // A throw leaves mistral out of the fetched lists, so merging them does not touch its old entry.
  expect(next.adapters?.mistral).toEqual(config.adapters?.mistral);
});

it("offers the pinned models of the providers that are on, and the present one", () => {
  const groups = groupModelOptions(config, { provider: "anthropic", modelName: "old" });
  // "Models/OLD" comes out as google/old, and "typed" is offered though no cached list has it.
  // Anthropic pins nothing and appears only through the present model.
  expect(groups.map(({ label, options }) => [label, options.map((option) => option.value)])).toEqual([
    ["Gemini", ["google/old", "google/typed"]],
    ["Anthropic", ["anthropic/old"]],
  ]);
  const local = { ...config, localOnly: true };
  expect(groupModelOptions(local, {})).toEqual([]);
});
