/*
 * Answers the page's calls about models by passing them on with that page's home. The
 * configuration is read anew for each call here that needs it, so a saved change counts from the
 * next call. Saving and chatting turn failures into values that the page can show, while the other
 * calls let a rejection through.
 */
import type { AssistantBridge } from "../../bridge/assistant";
import { parseModelPin } from "../../bridge/rules/models/pins";
import type { Family } from "../family";
import { askModel } from "./ask";
import { loadConfig, saveConfig } from "./config";
import { assistEditor } from "./editor/assist";
import { listModels } from "./providers/listModels";
import { detectLocalServers } from "./providers/localServers";
import { usageSummary } from "./usage";

/** Models that make something other than answers; providers list them among the rest. */
const NO_ANSWERS = /embed|whisper|\btts\b|text-to-speech|transcribe|moderation|dall-e|imagen|gpt-image/i;

/** The configuration of models, and single answers of theirs. Conversations are the agent's. */
export const assistantFamily: Family<AssistantBridge> = {
  listeners: ["onAiTokenUsage"],
  open: (page) => ({
    loadAIConfig: () => loadConfig(page.home),
    async saveAIConfig(config) {
      try {
        await saveConfig(page.home, config);
        return true;
      } catch (error) {
        // The page learns only that saving failed; the cause goes to the log.
        page.home.log.write("assistant", `The configuration could not be saved: ${String(error)}`);
        return false;
      }
    },
    async geminiChat(messages) {
      try {
        // Any role other than the assistant's, a system note included, is passed on as the user's.
        const before = messages.map(({ role, content }) => ({
          role: role === "assistant" ? ("assistant" as const) : ("user" as const),
          content,
        }));
        // Takes the last message out of `before` as well, so it is not sent twice: of three
        // messages, two are history and the third is the question.
        const text = before.pop()?.content;
        const instruction = "You are the research assistant of Quillmar. Answer the user's last message.";
        return { text: (await askModel(page, { purpose: "chat", instruction, before, text })).text };
      } catch (error) {
        return { error: error instanceof Error ? error.message : String(error) };
      }
    },
    listProviderModels: async (request) => listModels(request, await loadConfig(page.home)),
    checkModelPin(pin) {
      const model = parseModelPin(pin)?.modelName ?? "";
      // "whisper-1" is turned down and "gemini-2.5-flash" passes. A pin that cannot be parsed
      // leaves an empty name, which matches nothing and passes too.
      return NO_ANSWERS.test(model)
        ? { ok: false, reason: `${model} does not answer questions. Choose another model.` }
        : { ok: true };
    },
    aiEditorAssist: (request) => assistEditor(page, request),
    detectLocalProviders: async () => ({ providers: await detectLocalServers() }),
    getAiUsageSummary: () => usageSummary(page.home),
  }),
};
