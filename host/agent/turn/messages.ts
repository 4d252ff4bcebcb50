/*
 * Turns the panel's conversation into messages that a provider takes. Attached files are loaded
 * together first; then the messages are walked in order, merging what stands on the user's side
 * and unfolding stored histories. Removing blank texts is a pass of its own over finished
 * messages.
 */
import type { ModelMessage } from "ai";
import type { TurnMessage } from "../../../bridge/assistant";
import { filesFor, note, type Part, type Receiver } from "./attachments";
import { fromHistory } from "./history";

/**
 * The conversation as providers accept it: the user begins, speakers take turns, and what the panel itself
 * noted in it is told as the user's.
 */
export async function toModelMessages(
  messages: readonly TurnMessage[],
  receiver: Receiver,
): Promise<ModelMessage[]> {
  const files = await filesFor(
    messages.flatMap((message) => message.attachments ?? []),
    receiver,
  );
  // Shared by the whole walk, so the first message that names a path carries the file and later
  // ones only a note.
  const sent = new Set<string>();
  const partsOf = ({ attachments = [] }: TurnMessage): Part[] =>
    attachments.flatMap(({ path, name }) => {
      const part = files.get(path);
      if (!part) return [];
      if (sent.has(path)) return note(`${name} is attached again; you have it from above.`);
      sent.add(path);
      return part;
    });

  const converted: ModelMessage[] = [];
  const addUser = (...content: Part[]): void => {
    // A user's message followed by a system note becomes one user message, since speakers have to
    // alternate.
    const last = converted.at(-1);
    if (last?.role === "user" && typeof last.content !== "string") last.content.push(...content);
    else converted.push({ role: "user", content });
  };
  for (const message of messages) {
    const { role, content: text } = message;
    if (role === "user") {
      addUser(...partsOf(message), note(text));
    } else if (role === "system") {
      addUser(note(`[Note in the conversation: ${text}]`));
    } else {
      if (converted.length === 0) addUser(note("[You spoke first.]"));
      // Stored calls are replayed only to a receiver with tools and when `fromHistory` accepts
      // them; otherwise the plain text stands in.
      converted.push(
        ...((receiver.hasTools && fromHistory(message.sdkHistory)) || [
          { role: "assistant" as const, content: [{ type: "text" as const, text: text.trim() }] },
        ]),
      );
    }
  }
  return converted;
}

/** Models write blank texts between their calls, which some services then refuse to take back. */
export function withoutBlanks(messages: readonly ModelMessage[]): ModelMessage[] {
  // A message left without parts has to go as well, hence the second filter.
  return messages
    .map((message): ModelMessage =>
      message.role === "assistant" && typeof message.content !== "string"
        ? {
            ...message,
            content: message.content.filter((part) => part.type !== "text" || part.text.trim() !== ""),
          }
        : message,
    )
    .filter((message) => message.content.length > 0);
}
