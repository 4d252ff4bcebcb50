/*
 * Prepares what goes to the model besides the new question: a text about the project and its
 * files, and the conversation in the host's format. Both are computed from the messages passed in
 * and change nothing.
 */
import type { TurnMessage } from "../../../bridge/assistant";
import type { ContextFile } from "../attachments/contextFiles";
import { sinceCleared, withoutWaiting, type ChatMessage } from "../conversation/messages";
import { collectTouchedFiles } from "../conversation/workingSet";
import { shortenForHistory } from "./agentBlocks";

/** What the model is told about the project and the files at hand. */
export function contextBlock(
  projectDir: string,
  files: readonly ContextFile[],
  messages: readonly ChatMessage[],
): string {
  const touched = collectTouchedFiles(messages);
  // Parts that do not apply are false or an empty string, and the filter drops them. With no
  // folder, attachments or touched files the result is an empty string.
  return [
    projectDir && `PROJECT DIRECTORY: ${projectDir}`,
    files.length > 0 &&
      [
        "ATTACHED CONTEXT FILES:",
        ...files.map((file) => `- ${file.name} (${file.type})`),
        "Refer to these files as needed.",
      ].join("\n"),
    touched.length > 0 &&
      [
        "SESSION WORKING SET (Files created/read/edited in THIS chat):",
        ...touched.map((path) => `- ${path}`),
        'These files are highly relevant to your current session. If the user refers to "the report" or "Section 3," prioritize these session-local files over broader project mission papers.',
      ].join("\n"),
  ]
    .filter(Boolean)
    .join("\n\n");
}

/** The conversation as the host gets it, from where the context was cleared last. */
export function historyFor(messages: readonly ChatMessage[]): TurnMessage[] {
  // The model gets its own raw words back where they were kept, since the shown text may have been
  // cleaned of blocks. Long blocks are then shortened. For example, an answer with raw text "Raw"
  // and content "Shown" is sent as "Raw".
  return withoutWaiting(sinceCleared(messages)).map((message) => ({
    role: message.role,
    content: shortenForHistory(
      message.role === "assistant" ? message.rawContent || message.content : message.content,
    ),
    ...(message.sdkHistory && { sdkHistory: message.sdkHistory }),
    ...(message.images?.length && { images: message.images }),
    ...(message.attachments?.length && { attachments: message.attachments }),
  }));
}
