import { bridge } from "../../shared/bridge/bridge";
import type { ChatMessage } from "./messages";

/** One conversation in a project's list. */
export interface ChatSessionEntry {
  id: string;
  title: string;
  /** When the entry was first written, in milliseconds since the epoch. */
  timestamp: number;
}

const keyOf = (projectId: string): string => `chatHistory_index_${projectId}`;

/** Null for a project that has no list yet. Rejects when there is one that cannot be read. */
export async function loadChatIndex(projectId: string): Promise<ChatSessionEntry[] | null> {
  const stored = await bridge().loadAppData?.(keyOf(projectId));
  if (stored === null || stored === undefined) return null;
  if (!Array.isArray(stored)) throw new Error("The list of conversations is damaged.");
  return stored as ChatSessionEntry[];
}

let last: Promise<unknown> = Promise.resolve();

/** The one way to change a list of conversations: panels take turns, so that none loses another's change. */
export function updateChatIndex(
  projectId: string,
  change: (entries: ChatSessionEntry[]) => ChatSessionEntry[],
): Promise<ChatSessionEntry[]> {
  const update = last.then(async () => {
    const entries = change((await loadChatIndex(projectId)) ?? []);
    await bridge().saveAppData?.(keyOf(projectId), entries);
    return entries;
  });
  last = update.catch(() => undefined);
  return update;
}

export const NEW_TITLE = "New Chat";
const PLACEHOLDER_TITLES = [NEW_TITLE, "Empty Chat", "Previous Chat"];
const TITLE_LENGTH = 35;
/** A title is cut at a blank only when more than this stays. */
const SHORTEST_CUT = 20;

/** The list with this conversation first, titled after its first question. */
export function withActiveChat(
  entries: ChatSessionEntry[],
  id: string,
  messages: readonly ChatMessage[],
): ChatSessionEntry[] {
  const entry = entries.find((candidate) => candidate.id === id);
  const question = messages.find((message) => message.role === "user")?.content;
  const isUntitled = !entry || PLACEHOLDER_TITLES.includes(entry.title);
  const title = isUntitled && question ? titleOf(question) : (entry?.title ?? NEW_TITLE);
  return [
    { id, title, timestamp: entry?.timestamp ?? Date.now() },
    ...entries.filter((candidate) => candidate.id !== id),
  ];
}

export function titleOf(question: string): string {
  if (question.length <= TITLE_LENGTH) return question;
  const start = question.slice(0, TITLE_LENGTH);
  const blank = start.lastIndexOf(" ");
  return `${blank > SHORTEST_CUT ? start.slice(0, blank) : start}...`;
}
