/** The code of answers that the connection itself gives to requests which the server never will. */
const SERVER_GONE = -32099;
const SLOW_AFTER = 8_000;
const LOOK_AFTER = SLOW_AFTER + 100;

interface Message {
  id?: number | string;
  method?: unknown;
}

/** Watches the messages of a connection for requests that have no answer yet. */
export class RequestTracker {
  /** The oldest first. */
  private readonly waiting = new Map<number | string, { method: string; at: number }>();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private wasSlow = false;

  /** Told once of a request that waits long. */
  constructor(private readonly onSlow: (method: string) => void) {}

  sent(json: string): void {
    const { id, method } = parse(json);
    if (id === undefined || typeof method !== "string") return;
    this.waiting.set(id, { method, at: Date.now() });
    this.watch();
  }

  received(json: string): void {
    if (this.waiting.size === 0) return;
    const { id, method } = parse(json);
    if (id !== undefined && method === undefined) this.waiting.delete(id);
  }

  /** A failure for every request that waits, in the form of an answer; nothing waits afterwards. */
  failAll(reason: string): string[] {
    const error = { code: SERVER_GONE, message: reason };
    const failures = [...this.waiting.keys()].map((id) => JSON.stringify({ jsonrpc: "2.0", id, error }));
    this.waiting.clear();
    return failures;
  }

  private watch(): void {
    if (this.wasSlow || this.timer) return;
    this.timer = setTimeout(() => {
      this.timer = undefined;
      const [oldest] = this.waiting.values();
      if (!oldest) return;
      if (Date.now() - oldest.at <= SLOW_AFTER) return this.watch();
      this.wasSlow = true;
      this.onSlow(oldest.method);
    }, LOOK_AFTER);
  }
}

function parse(json: string): Message {
  try {
    return (JSON.parse(json) as Message | null) ?? {};
  } catch {
    return {};
  }
}
