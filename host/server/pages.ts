/*
 * Carries frames to one window and bridges short breaks in its connection. Without an open socket,
 * send keeps frames as text; attach replays them in order. A closed socket starts the GRACE timer,
 * which ends in leave unless a new socket is attached first.
 */
import type { WebSocket } from "ws";
import type { Page } from "../family";
import type { Home } from "../home";
import type { HostFrame } from "../../bridge/rules/frames";

/** How long a window may be out of reach before what belongs to it is ended. */
const GRACE = 20_000;
const MOST_KEPT = 16_000_000;

/** A window, its connection when it has one, and what is kept for it in between. */
export class OpenPage implements Page {
  project: Page["project"] = null;
  private socket: WebSocket | null = null;
  private kept: string[] = [];
  private keptSize = 0;
  private readonly endings: (() => void | Promise<void>)[] = [];
  private timer: NodeJS.Timeout | null = null;
  left = false;

  constructor(
    readonly id: string,
    readonly home: Home,
    private readonly onGone: () => void,
  ) {}

  emit: Page["emit"] = (name, ...values) => {
    this.send({ event: name, values });
  };

  send(frame: HostFrame): void {
    const text = JSON.stringify(frame);
    if (this.socket && this.socket.readyState === this.socket.OPEN) {
      this.socket.send(text);
      return;
    }
    if (this.left) return;
    this.kept.push(text);
    this.keptSize += text.length;
    // The size counts string length, not bytes. Passing the limit gives the window up instead of
    // letting its backlog grow.
    if (this.keptSize > MOST_KEPT) void this.leave();
  }

  waiting(): number {
    return this.socket ? this.socket.bufferedAmount : this.keptSize;
  }

  onLeave(work: () => void | Promise<void>): void {
    // The endings run only once, so work registered after that has to run at once.
    if (this.left) void work();
    else this.endings.push(work);
  }

  attach(socket: WebSocket): void {
    if (this.timer) clearTimeout(this.timer);
    this.timer = null;
    this.socket?.close();
    this.socket = socket;
    for (const text of this.kept) socket.send(text);
    this.kept = [];
    this.keptSize = 0;
    socket.once("close", () => {
      // A replaced socket closes later than its successor is set; its close must not drop the new
      // one or start the timer.
      if (this.socket !== socket) return;
      this.socket = null;
      this.timer = setTimeout(() => void this.leave(), GRACE);
      this.timer.unref();
    });
  }

  /** Ends what belongs to the window, and answers when that is done. */
  async leave(): Promise<void> {
    if (this.left) return;
    this.left = true;
    if (this.timer) clearTimeout(this.timer);
    this.kept = [];
    this.socket?.close();
    // Starts the endings newest first, without waiting between them; one that fails is logged and
    // the others go on.
    const endings = this.endings.splice(0).reverse();
    this.onGone();
    await Promise.all(
      endings.map((work) =>
        Promise.resolve()
          .then(work)
          .catch((error: unknown) => this.home.log.write("page", `An ending failed: ${String(error)}`)),
      ),
    );
  }
}
