import { messageOf } from "../bridge/bridge";
import type { SelfSavingWork } from "./registry";

export type SaveState = "idle" | "saving" | "saved" | "error";

const SAVED_SHOWN_FOR = 1400;

interface SaverOptions {
  /** Writes everything as it is now. Rejects with a sentence fit to show. */
  write(): Promise<void>;
  /** How long after the last change a save starts by itself, in ms; null for panes that save when told to. */
  delay: number | null;
  onState(state: SaveState, error: string): void;
}

/**
 * Saves what changes, one write at a time: a change during a write is written after it, so an older text
 * never lands last.
 */
export class Saver implements SelfSavingWork {
  private changes = 0;
  private saved = 0;
  private running: Promise<void> | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private shown: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: SaverOptions) {}

  isDirty(): boolean {
    return this.changes !== this.saved;
  }

  /** Call after every change. */
  changed(): void {
    this.changes += 1;
    if (this.options.delay === null) return;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => void this.flush().catch(() => undefined), this.options.delay);
  }

  /** Takes the present state for the one on the disk: it was just read, or the work was given up. */
  reset(): void {
    clearTimeout(this.timer);
    this.saved = this.changes;
  }

  /** Saves now, and again while there are newer changes. */
  flush(): Promise<void> {
    clearTimeout(this.timer);
    this.running ??= this.writeAll().finally(() => {
      this.running = null;
    });
    return this.running;
  }

  private async writeAll(): Promise<void> {
    clearTimeout(this.shown);
    while (this.isDirty()) {
      const written = this.changes;
      this.options.onState("saving", "");
      try {
        await this.options.write();
      } catch (error) {
        this.options.onState("error", messageOf(error));
        throw error;
      }
      this.saved = written;
    }
    this.options.onState("saved", "");
    this.shown = setTimeout(() => this.options.onState("idle", ""), SAVED_SHOWN_FOR);
  }
}
