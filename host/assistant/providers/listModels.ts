/*
 * Asks a provider over HTTP which models it offers and brings the answer into one form. The API
 * kind picks an entry of DIALECTS, which supplies the path, the headers that carry the key and the
 * reader for the body. The readers take the body as unknown and go through listIn, listing and
 * textOf, so that fields of an unexpected type become empty strings.
 */
import type { AIConfig, ModelListing, ProviderApi } from "../../../bridge/assistant";
import { plainKey, providerAddress, providerInfo } from "../../../bridge/rules/models/providers";

export interface ListRequest {
  provider: string;
  apiKey?: string;
  baseUrl?: string;
  api?: ProviderApi;
}

const GOOGLE = "https://generativelanguage.googleapis.com/v1beta";

/** The models that a provider offers. Rejects with a sentence in which no key can stand. */
export async function listModels(
  { provider, apiKey = "", baseUrl, api }: ListRequest,
  config: AIConfig | null,
  time = 15_000,
): Promise<ModelListing[]> {
  const info = providerInfo(provider, config);
  const name = info?.name ?? provider;
  const dialect = api ?? info?.api ?? "openai-completions";
  // An address in the request goes before the provider's own, and Google's is the last resort.
  // Final slashes go because the paths begin with one: "/v1//" and "/models" make "/v1/models".
  const address = (baseUrl || providerAddress(provider, config) || GOOGLE).replace(/\/+$/, "");
  const { path, headers, read } = DIALECTS[dialect];
  const key = plainKey(apiKey);
  let body: unknown;
  try {
    const response = await fetch(`${address}${path}`, {
      headers: key ? headers(key) : {},
      signal: AbortSignal.timeout(time),
    });
    if (!response.ok) {
      // The body is read only when the status has not settled it, since some services report a bad
      // key under another status.
      const isKey = [401, 403].includes(response.status) || /api.?key/i.test(await response.text());
      throw new Refused(
        isKey ? `${name} refused the key.` : `${name} did not list its models (${response.status}).`,
      );
    }
    // Still within the try and the time limit: a body that stalls or is not JSON is also reported
    // as not reached.
    body = await response.json();
  } catch (error) {
    // Refused is thrown inside this same try, and without this line its sentence would be replaced
    // by the one below.
    if (error instanceof Refused) throw error;
    throw new Error(`${name} could not be reached.`, { cause: error });
  }
  // An entry whose id is missing or not a string has the id "" by now and is dropped here.
  return read(body).filter((model) => model.id !== "");
}

class Refused extends Error {}

interface Dialect {
  path: string;
  headers(key: string): Record<string, string>;
  read(body: unknown): ModelListing[];
}

type Entry = Record<string, unknown>;

const DIALECTS: Record<ProviderApi, Dialect> = {
  "google-genai": {
    path: "/models?pageSize=1000",
    headers: (key) => ({ "x-goog-api-key": key }),
    // An entry that names its methods must include generateContent, and one that names none is
    // kept. "models/abc" is listed as "abc".
    read: (body) =>
      listIn(body, "models")
        .filter(({ supportedGenerationMethods: methods }) =>
          Array.isArray(methods) ? methods.includes("generateContent") : true,
        )
        .map((entry) => listing(textOf(entry.name).replace(/^models\//, ""), entry.displayName)),
  },
  "anthropic-messages": {
    path: "/models?limit=1000",
    headers: (key) => ({ "x-api-key": key, "anthropic-version": "2023-06-01" }),
    read: (body) => listIn(body, "data").map((entry) => listing(entry.id, entry.display_name)),
  },
  "openai-completions": {
    path: "/models",
    headers: (key) => ({ authorization: `Bearer ${key}` }),
    read: (body) => listIn(body, "data").map((entry) => listing(entry.id, entry.name)),
  },
  ollama: {
    path: "/api/tags",
    headers: () => ({}),
    read: (body) => listIn(body, "models").map((entry) => listing(entry.name, entry.name)),
  },
};

/** Some services answer the bare list. */
function listIn(body: unknown, key: string): Entry[] {
  const list = Array.isArray(body) ? body : (body as Entry | null)?.[key];
  return Array.isArray(list) ? (list as Entry[]) : [];
}

function listing(id: unknown, name: unknown): ModelListing {
  return { id: textOf(id), name: textOf(name) || textOf(id) };
}

function textOf(value: unknown): string {
  return typeof value === "string" ? value : "";
}
