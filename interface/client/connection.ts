import { LARGEST_FRAME, type HostFrame, type PageFrame } from "../../bridge/rules/frames";

interface PendingCall {
  member: string;
  frame: PageFrame;
  /** Whether a host has received it. */
  sent: boolean;
  resolve(value: unknown): void;
  reject(error: Error): void;
}

/** What may be asked a second time when the host was restarted before it answered: it reads, or writes a whole value. */
const REPEATABLE =
  /^(read|load|get|list|stat|file|search|extract|ensure|set|watch|check|updates\.get|saveAppData|saveProject|saveAIConfig|writeFile|writeDataUrl|notebookLoad|notebookSave$|notebookCellsList|pythonEnv|pythonGet)/;

/** State of a restarted host that a window has to tell it again. */
const REMEMBERED = ["setActiveProjectDir", "watchDirectory"];

const PAUSES = [200, 500, 1000, 2000];

/** What is large goes beside the socket; it is sent until a host has it. */
export async function sendUntilReceived(address: string, request: RequestInit): Promise<Response> {
  for (;;) {
    try {
      const answer = await fetch(address, request);
      if (answer.ok) return answer;
    } catch {
      // The host is away.
    }
    await new Promise((resolve) => setTimeout(resolve, 1000));
  }
}

/**
 * The one ordered channel to the host. While the host is away, calls wait; when it comes back they go
 * on, and only those that could happen twice fail with a sentence that says so.
 */
export class Connection {
  private socket: WebSocket | null = null;
  private nextId = 1;
  private readonly pending = new Map<number, PendingCall>();
  private readonly listeners = new Map<string, Set<(...values: unknown[]) => void>>();
  private readonly remembered = new Map<string, unknown[]>();
  private readonly page = crypto.randomUUID();
  private tries = 0;
  /** The host's first word on the present socket has arrived; nothing is sent before it. */
  private greeted = false;

  constructor(private readonly onAway: (away: boolean) => void) {
    this.connect();
    window.addEventListener("pagehide", (event) => {
      if (!event.persisted) this.transmit({ bye: true });
    });
  }

  call(member: string, values: unknown[]): Promise<unknown> {
    if (REMEMBERED.includes(member)) this.remembered.set(member, values);
    return new Promise((resolve, reject) => {
      const id = this.nextId++;
      const text = JSON.stringify(values);
      let frame: PageFrame = { id, member, values };
      if (text.length > LARGEST_FRAME) {
        const parcel = crypto.randomUUID();
        frame = { id, member, parcel };
        void sendUntilReceived(`/bridge/parcel/${parcel}`, { method: "POST", body: text });
      }
      this.pending.set(id, { member, frame, sent: this.transmit(frame), resolve, reject });
    });
  }

  listen(event: string, callback: (...values: unknown[]) => void): () => void {
    const callbacks = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, callbacks.add(callback));
    return () => callbacks.delete(callback);
  }

  private transmit(frame: PageFrame): boolean {
    if (!this.greeted || this.socket?.readyState !== WebSocket.OPEN) return false;
    this.socket.send(JSON.stringify(frame));
    return true;
  }

  private connect(): void {
    const socket = new WebSocket(`ws://${location.host}/bridge/socket?page=${this.page}`);
    this.socket = socket;
    socket.addEventListener("message", (message) =>
      this.receive(JSON.parse(String(message.data)) as HostFrame),
    );
    socket.addEventListener("close", () => {
      if (this.socket !== socket) return;
      this.socket = null;
      this.greeted = false;
      if (this.tries === 1) this.onAway(true);
      setTimeout(() => this.connect(), PAUSES[Math.min(this.tries, PAUSES.length - 1)]);
      this.tries += 1;
    });
  }

  private receive(frame: HostFrame): void {
    if ("known" in frame) return this.resume(frame.known);
    if ("event" in frame) return this.tell(frame.event, frame.values);
    const call = this.pending.get(frame.id);
    if (!call) return;
    this.pending.delete(frame.id);
    if ("failure" in frame) call.reject(new Error(frame.failure));
    else if ("value" in frame) call.resolve(frame.value);
    else {
      fetch(`/bridge/parcel/${frame.parcel}`)
        .then((answer) => {
          if (!answer.ok) throw new Error("The answer was lost on its way. Try again.");
          return answer.json();
        })
        .then(call.resolve, call.reject);
    }
  }

  private tell(event: string, values: unknown[]): void {
    for (const callback of [...(this.listeners.get(event) ?? [])]) callback(...values);
  }

  /** After a restart of the host nothing of this window is left there; after a short cut everything is. */
  private resume(known: boolean): void {
    this.greeted = true;
    this.tries = 0;
    this.onAway(false);
    if (!known) {
      for (const [member, values] of this.remembered) this.transmit({ id: 0, member, values });
      // Nobody has watched the files meanwhile.
      this.tell("onFsChanged", ["change", {}]);
    }
    for (const [id, call] of [...this.pending]) {
      if (!call.sent || (!known && REPEATABLE.test(call.member))) call.sent = this.transmit(call.frame);
      else if (!known) {
        this.pending.delete(id);
        call.reject(new Error("Quillmar was restarted before this was done. Try it again."));
      }
    }
  }
}
