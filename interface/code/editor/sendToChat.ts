/*
 * Turns the main selection into a chat quote and queues it, or answers with a message for the
 * user. Both checks come before any text is read, so an empty selection or a private path queues
 * nothing.
 */
import type { EditorState } from "@codemirror/state";
import { isPrivatePath, privateNotice } from "../../../bridge/rules/paths";
import { queueChatText } from "../../shared/chat/insertQueue";
import type { GrammarName } from "../../shared/editor";
import { formatChatQuote } from "./chatQuote";
import { selectionLineSpan, textOfLines } from "./lines";

interface QuotedFile {
  filePath?: string;
  projectDir?: string;
  title: string;
  grammar?: GrammarName;
  unsaved: boolean;
}

/** Hands the selected lines to the side chat. Answers why not, or null. */
export function sendSelectionToChat(state: EditorState, file: QuotedFile): string | null {
  const { main } = state.selection;
  if (main.empty) return "Select the code to send to the chat first.";
  if (isPrivatePath(file.filePath, file.projectDir)) return privateNotice(file.filePath);
  // Only the main range is quoted; with several cursors the others are left out.
  const lines = selectionLineSpan(state, main);
  queueChatText(formatChatQuote({ ...file, lines, text: textOfLines(state, lines) }));
  return null;
}
