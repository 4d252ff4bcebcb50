const EVERY = 80;
const MOST = 20_000;

/** Tells what a program prints while it runs: now and then, and of a flood only the end. */
export class LiveOutput {
  private waiting = "";
  private timer: NodeJS.Timeout | null = null;

  constructor(private readonly tell: (text: string) => void) {}

  add = (text: string): void => {
    this.waiting += text;
    if (this.waiting.length > 2 * MOST) this.waiting = this.waiting.slice(-MOST);
    this.timer ??= setTimeout(() => {
      this.timer = null;
      this.tell(this.waiting);
      this.waiting = "";
    }, EVERY);
  };

  /** The run's answer has everything; nothing may come after it. */
  end(): void {
    if (this.timer) clearTimeout(this.timer);
  }
}
