/*
 * Tries the default address of each local provider in the catalog and reports which ones answer
 * with a model list. Kinds with the same address share one request, and each then names the others
 * in sharedWith, since the answer cannot tell them apart.
 */
import type { AssistantBridge } from "../../../bridge/assistant";
import { PROVIDER_CATALOG } from "../../../bridge/rules/models/providers";
import { listModels } from "./listModels";

type LocalServer = Awaited<ReturnType<AssistantBridge["detectLocalProviders"]>>["providers"][number];

/**
 * In milliseconds.
 */
const PATIENCE = 1500;

/** Looks for model servers where each kind listens by default. Some kinds share an address. */
export async function detectLocalServers(): Promise<LocalServer[]> {
  const local = Object.entries(PROVIDER_CATALOG).flatMap(([id, { local, name, baseUrl }]) =>
    local && baseUrl ? [{ id, name, baseUrl }] : [],
  );
  // Holds promises, not results, so all addresses are asked at once. The first kind at an address
  // decides the dialect of the question.
  const answers = new Map<string, Promise<string[] | null>>();
  for (const { id, baseUrl } of local) {
    if (!answers.has(baseUrl)) answers.set(baseUrl, modelsAt(id, baseUrl));
  }
  return Promise.all(
    local.map(async ({ id, name, baseUrl }) => {
      // Null means that no list came, while an empty list is a running server without models.
      const models = (await answers.get(baseUrl)) ?? null;
      const sharedWith = local
        .filter((other) => other.baseUrl === baseUrl && other.id !== id)
        .map((other) => other.name);
      return { id, name, baseUrl, running: models !== null, models: models ?? [], sharedWith };
    }),
  );
}

async function modelsAt(provider: string, baseUrl: string): Promise<string[] | null> {
  try {
    return (await listModels({ provider, baseUrl }, null, PATIENCE)).map((model) => model.id);
  } catch {
    return null;
  }
}
