/** The code of answers that the connection itself gives to requests which the server never will. */
const SERVER_GONE = -32099;

interface Message {
  id?: number | string;
  method?: unknown;
}

/** Watches the messages of a connection for requests that have no answer yet. */
export interface RequestTracker {
  sent(json: string): void;
  received(json: string): void;
  isWaiting(): boolean;
  /** The methods of the requests that are older than `limit` ms, the oldest first. */
  overdue(limit: number): string[];
  /** A failure for every request that waits, in the form of an answer; nothing waits afterwards. */
  failAll(reason: string): string[];
}

export function createRequestTracker(): RequestTracker {
  const waiting = new Map<number | string, { method: string; at: number }>();
  return {
    sent(json) {
      const { id, method } = parse(json);
      if (id !== undefined && typeof method === "string") waiting.set(id, { method, at: Date.now() });
    },
    received(json) {
      if (waiting.size === 0) return;
      const { id, method } = parse(json);
      if (id !== undefined && method === undefined) waiting.delete(id);
    },
    isWaiting: () => waiting.size > 0,
    overdue: (limit) =>
      [...waiting.values()].filter(({ at }) => Date.now() - at > limit).map(({ method }) => method),
    failAll(reason) {
      const error = { code: SERVER_GONE, message: reason };
      const failures = [...waiting.keys()].map((id) => JSON.stringify({ jsonrpc: "2.0", id, error }));
      waiting.clear();
      return failures;
    },
  };
}

function parse(json: string): Message {
  try {
    return (JSON.parse(json) as Message | null) ?? {};
  } catch {
    return {};
  }
}
