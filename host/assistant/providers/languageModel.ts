import { createAnthropic } from "@ai-sdk/anthropic";
import { createGoogleGenerativeAI } from "@ai-sdk/google";
import { createOpenAI } from "@ai-sdk/openai";
import { createOpenAICompatible } from "@ai-sdk/openai-compatible";
import type { generateText, LanguageModel } from "ai";
import type { ChosenModel } from "../choose";
import { ollamaModel } from "./ollama";
import { patientFetch } from "./patientFetch";

// The library would write about models that it does not know to the terminal.
globalThis.AI_SDK_LOG_WARNINGS = false;

/** The chosen model, spoken to in its provider's own dialect. */
export function languageModel(chosen: ChosenModel): LanguageModel {
  const { provider, modelName, info, address, adapter } = chosen;
  const baseURL = address?.replace(/\/+$/, "") || undefined;
  // Without one, the libraries would look for a key in the environment, which the user did not choose.
  const apiKey = chosen.key || "none";
  switch (info.api) {
    case "google-genai":
      return createGoogleGenerativeAI({ baseURL, apiKey })(modelName);
    case "anthropic-messages":
      return createAnthropic({ baseURL, apiKey })(modelName);
    case "ollama":
      return ollamaModel(modelName, baseURL ?? "", { numCtx: adapter.numCtx, think: adapter.enableThinking });
    default:
      return provider === "openai"
        ? createOpenAI({ baseURL, apiKey }).chat(modelName)
        : createOpenAICompatible({
            name: provider,
            baseURL: baseURL ?? "",
            apiKey: chosen.key || undefined,
            includeUsage: true,
            fetch: chosen.isLocal ? patientFetch : undefined,
          })(modelName);
  }
}

/** In tokens. */
const LONGEST_ANSWER = 32_000;

/** What a service wants to be told with every question. */
export function callSettings({
  provider,
  info,
}: ChosenModel): Pick<Parameters<typeof generateText>[0], "maxOutputTokens" | "providerOptions"> {
  if (info.api !== "anthropic-messages") return {};
  return {
    // It needs a limit, and the library would take a low one for models that it does not know.
    maxOutputTokens: LONGEST_ANSWER,
    // Each use of a tool sends the conversation again. What the service has kept of it costs a tenth.
    ...(provider === "anthropic" && {
      providerOptions: { anthropic: { cacheControl: { type: "ephemeral" } } },
    }),
  };
}

/** In bytes. Anthropic counts a picture as it is written in the request, a third longer. */
const LARGEST_ANTHROPIC_PICTURE = 0.75 * (5 << 20);

/** How large a picture or PDF may be that is sent as it is, in bytes; 0 when the service reads none of its kind. */
export function largestFile({ provider, info }: ChosenModel, mediaType: string): number {
  if (info.api === "google-genai") return Infinity;
  const isAnthropic = info.api === "anthropic-messages";
  if (mediaType === "application/pdf") return isAnthropic || provider === "openai" ? Infinity : 0;
  if (/hei[cf]$/.test(mediaType)) return 0;
  return isAnthropic ? LARGEST_ANTHROPIC_PICTURE : Infinity;
}
