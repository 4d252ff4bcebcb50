/**
 * A conversation is shown in one window at most: a second one would save over what the first has added. The
 * browser keeps the locks for all windows, and frees them when a window goes.
 */
const locks = globalThis.navigator?.locks;
const nameOf = (chatId: string): string => `quillmar-chat ${chatId}`;

/** The conversations of this window, with what frees each. */
const wanted = new Map<string, () => void>();
/** Those of them that no other window had. */
const held = new Set<string>();

/** Tells which conversations this window shows now. */
export function holdChats(chatIds: Iterable<string>): void {
  const shown = new Set(chatIds);
  for (const [chatId, free] of wanted) {
    if (shown.has(chatId)) continue;
    wanted.delete(chatId);
    held.delete(chatId);
    free();
  }
  for (const chatId of shown) {
    if (wanted.has(chatId)) continue;
    const until = new Promise<void>((resolve) => wanted.set(chatId, resolve));
    void locks?.request(nameOf(chatId), () => {
      if (wanted.has(chatId)) held.add(chatId);
      return until;
    });
  }
}

/** Answers which conversations another window shows. */
export async function chatsOfOtherWindows(): Promise<(chatId: string) => boolean> {
  const names = new Set((await locks?.query())?.held?.map((lock) => lock.name));
  return (chatId) => names.has(nameOf(chatId)) && !held.has(chatId);
}
