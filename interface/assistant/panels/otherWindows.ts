/**
 * A conversation is shown in one window at most: a second one would save over what the first has added. The
 * browser keeps the locks for all windows, and frees them when a window goes.
 */
const locks = globalThis.navigator?.locks;
const PREFIX = "quillmar-chat";

/** What frees each conversation of this window. */
const held = new Map<string, () => void>();

/** Tells which conversations this window shows now. */
export function holdChats(chatIds: Iterable<string>): void {
  const shown = new Set(chatIds);
  for (const [chatId, free] of held) {
    if (shown.has(chatId)) continue;
    held.delete(chatId);
    free();
  }
  for (const chatId of shown) {
    if (held.has(chatId)) continue;
    const until = new Promise<void>((resolve) => held.set(chatId, resolve));
    void locks?.request([PREFIX, windowId(), chatId].join("\n"), () => until);
  }
}

/** Answers which conversations another window shows. */
export async function chatsOfOtherWindows(): Promise<(chatId: string) => boolean> {
  const all = (await locks?.query())?.held?.map((lock) => lock.name?.split("\n") ?? []) ?? [];
  const others = all.filter(([prefix, window]) => prefix === PREFIX && window !== windowId());
  const chats = new Set(others.map(([, , chatId]) => chatId));
  return (chatId) => chats.has(chatId);
}

/** Stays the same when the page is loaded anew, while the locks of the page before may still be there. */
function windowId(): string {
  const known = sessionStorage.getItem(PREFIX);
  if (known) return known;
  const made = crypto.randomUUID();
  sessionStorage.setItem(PREFIX, made);
  return made;
}
