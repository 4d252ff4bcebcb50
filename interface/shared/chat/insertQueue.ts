/** Texts that other panes hand to the side chat. They wait until its composer is there. */

const EVENT = "chat:insert-text";
const WAITS_FOR = 30_000;

let queue: { text: string; at: number }[] = [];

export function queueChatText(text: string): void {
  if (text === "") return;
  queue.push({ text, at: Date.now() });
  window.dispatchEvent(new CustomEvent(EVENT));
}

/** Empties the queue. Texts that waited too long are dropped. */
export function takeQueuedChatText(): string[] {
  const waiting = queue.filter((entry) => Date.now() - entry.at <= WAITS_FOR);
  queue = [];
  return waiting.map((entry) => entry.text);
}

export function subscribeChatInsert(listener: () => void): () => void {
  window.addEventListener(EVENT, listener);
  return () => window.removeEventListener(EVENT, listener);
}
