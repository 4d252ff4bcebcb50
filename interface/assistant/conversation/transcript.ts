import { bridge } from "../../shared/bridge/bridge";
import { nextMessageId, withoutWaiting, type ChatMessage } from "./messages";
import { collectTouchedFiles } from "./workingSet";

const keyOf = (projectId: string, chatId: string): string => `chatHistory_${projectId}_${chatId}`;

/** The stored messages of a conversation. Rejects when they are there but cannot be read. */
export async function loadTranscript(projectId: string, chatId: string): Promise<ChatMessage[]> {
  const stored = await bridge().loadAppData?.(keyOf(projectId, chatId));
  // An older form is the bare list.
  const messages = Array.isArray(stored) ? stored : (stored as { messages?: unknown } | null)?.messages;
  if (!Array.isArray(messages)) return [];
  return withoutWaiting(messages as ChatMessage[]).map((message) =>
    message.id ? message : { ...message, id: nextMessageId() },
  );
}

/** Most answers are shown as the model wrote them, and some are megabytes long. */
function withoutSecondCopy(message: ChatMessage): ChatMessage {
  if (message.rawContent !== message.content) return message;
  const { rawContent: _, ...rest } = message;
  return rest;
}

export async function saveTranscript(
  projectId: string,
  chatId: string,
  messages: readonly ChatMessage[],
): Promise<void> {
  const kept = withoutWaiting(messages);
  const isSaved = await bridge().saveAppData?.(keyOf(projectId, chatId), {
    messages: kept.map(withoutSecondCopy),
    sessionFiles: collectTouchedFiles(kept),
  });
  if (isSaved === false) throw new Error("The conversation could not be saved.");
}

/** Empties what is stored of a conversation. */
export async function eraseTranscript(projectId: string, chatId: string): Promise<void> {
  await bridge().saveAppData?.(keyOf(projectId, chatId), []);
}
