/** Who wants to hear of changes to what the chat panels share. */
const listeners = new Set<() => void>();

export function subscribeOwnership(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function tellOwnership(): void {
  for (const listener of listeners) listener();
}
