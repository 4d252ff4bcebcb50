import { spawn, type IPty } from "@lydell/node-pty";
import { endTerminal } from "../processTree";
import { shellEnvironment, userShell } from "./shell";

/** How much may be on its way to the screen before the program has to wait, and when it may go on. */
const MOST_UNSEEN = 400_000;
const FEW_UNSEEN = 100_000;
/** Output is gathered for a moment: a program may write each letter by itself. */
const GATHERED_FOR = 4;
/** A page that never tells its size gets the output all the same. */
const SIZE_AWAITED_FOR = 1000;

/**
 * One shell in a pseudo-terminal. It writes no faster than the page shows, so that a flood never holds
 * the page and an interrupt is seen at once.
 */
export class TerminalSession {
  private readonly pty: IPty;
  private gathered = "";
  private timer: NodeJS.Timeout | null = null;
  private unseen = 0;
  private isPaused = false;
  private hasSize = false;
  private hasEnded = false;

  constructor(
    folder: string,
    private readonly show: (data: string) => void,
  ) {
    const { program, values } = userShell();
    this.pty = spawn(program, values, {
      name: "xterm-256color",
      cols: 80,
      rows: 24,
      cwd: folder,
      env: shellEnvironment(),
    });
    this.pty.onData((data) => this.gather(data));
    this.pty.onExit(() => {
      this.hasEnded = true;
      this.gather('\r\n\x1b[2mThe shell has ended. "Restart shell" starts a new one.\x1b[0m\r\n');
    });
    setTimeout(() => this.start(), SIZE_AWAITED_FOR).unref();
  }

  write(data: string): void {
    if (!this.hasEnded) this.pty.write(data);
  }

  resize(columns: number, rows: number): void {
    if (!this.hasEnded && columns > 0 && rows > 0) this.pty.resize(Math.floor(columns), Math.floor(rows));
    this.start();
  }

  /** The page has shown so many characters more. */
  seen(characters: number): void {
    this.unseen = Math.max(0, this.unseen - characters);
    if (this.isPaused && this.unseen < FEW_UNSEEN) {
      this.isPaused = false;
      this.pty.resume();
    }
  }

  async end(): Promise<void> {
    this.pty.resume();
    if (this.timer) clearTimeout(this.timer);
    this.timer = null;
    this.gathered = "";
    this.hasSize = false;
    await endTerminal(this.pty.pid);
  }

  /** The first lines wait for the size, so that they are not broken for another one. */
  private start(): void {
    if (this.hasSize) return;
    this.hasSize = true;
    this.flush();
  }

  private gather(data: string): void {
    this.gathered += data;
    this.unseen += data.length;
    if (!this.isPaused && this.unseen > MOST_UNSEEN) {
      this.isPaused = true;
      this.pty.pause();
    }
    this.timer ??= setTimeout(() => this.flush(), GATHERED_FOR);
  }

  private flush(): void {
    this.timer = null;
    if (!this.hasSize || this.gathered === "") return;
    const data = this.gathered;
    this.gathered = "";
    this.show(data);
  }
}
