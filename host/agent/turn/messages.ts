import type { ModelMessage, UserContent } from "ai";
import type { TurnMessage } from "../../../bridge/assistant";
import { attachmentParts, type Receiver } from "./attachments";
import { fromHistory } from "./history";

/**
 * The conversation as providers accept it: speakers take turns, and what the panel itself noted in it is
 * told as the user's.
 */
export async function toModelMessages(
  messages: readonly TurnMessage[],
  receiver: Receiver,
): Promise<ModelMessage[]> {
  const converted: ModelMessage[] = [];
  for (const message of messages) {
    if (message.role === "assistant") {
      const text = message.content.trim();
      converted.push(
        ...((receiver.hasTools && fromHistory(message.sdkHistory)) ||
          (text === "" ? [] : [{ role: "assistant" as const, content: [{ type: "text" as const, text }] }])),
      );
      continue;
    }
    const parts = await attachmentParts(message.attachments ?? [], receiver);
    const text =
      message.role === "system" ? `[Note in the conversation: ${message.content}]` : message.content;
    const content: Exclude<UserContent, string> = [...parts, { type: "text", text }];
    const last = converted.at(-1);
    if (last?.role === "user" && typeof last.content !== "string") last.content.push(...content);
    else converted.push({ role: "user", content });
  }
  return converted;
}
