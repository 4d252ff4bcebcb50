import { generateText, type UserContent } from "ai";
import type { Page } from "../family";
import { chooseModel, type Purpose } from "./choose";
import { loadConfig } from "./config";
import { modelFailure } from "./failure";
import { callSettings, languageModel } from "./providers/languageModel";
import { countUsage } from "./usage";
import { runBeforeRequest } from "./preLaunch";

export interface Question {
  /** Decides which of the user's models answers. */
  purpose: Purpose;
  /** What the model is to do. */
  instruction: string;
  text?: string;
  /** What was said before it. */
  before?: { role: "user" | "assistant"; content: string }[];
  pictures?: { mediaType: string; base64: string }[];
  signal?: AbortSignal;
}

export interface PlainAnswer {
  text: string;
  /** Provider and model, such as "google/gemini-2.5-flash". */
  engine: string;
}

/**
 * One answer without tools. Rejects with a whole sentence fit to show: where to choose a model when none
 * can be used, or what the provider said. When `signal` ends it, its reason is thrown.
 */
export async function askModel(
  page: Pick<Page, "home" | "emit">,
  { purpose, instruction, text, before = [], pictures = [], signal }: Question,
): Promise<PlainAnswer> {
  const chosen = chooseModel(await loadConfig(page.home), purpose);
  const content: UserContent = pictures.map(({ mediaType, base64 }) => ({
    type: "image",
    image: base64,
    mediaType,
  }));
  if (text) content.push({ type: "text", text });
  try {
    await runBeforeRequest(chosen, signal);
    const answer = await generateText({
      model: languageModel(chosen),
      system: instruction,
      // Some services refuse a conversation in which somebody says nothing.
      messages: [...before.filter((said) => said.content.trim() !== ""), { role: "user", content }],
      ...callSettings(chosen),
      abortSignal: signal,
      maxRetries: 1,
    });
    countUsage(page, chosen, answer.totalUsage);
    return { text: answer.text, engine: chosen.pin };
  } catch (error) {
    signal?.throwIfAborted();
    throw new Error(modelFailure(error, chosen), { cause: error });
  }
}
