import { StringDecoder } from "node:string_decoder";

const HEAD = 1_000_000;
const TAIL = 250_000;

/**
 * What a program prints to one stream, until the mark that ends a run. Of endless output the beginning
 * and the end are kept.
 */
export class Output {
  private decoder = new StringDecoder("utf8");
  private head = "";
  private tail = "";
  private left = 0;
  private mark = "";
  private onMark: (() => void) | null = null;

  constructor(private readonly onText?: (text: string) => void) {}

  /** Starts anew and answers when the mark has arrived. */
  begin(mark: string): Promise<void> {
    this.decoder = new StringDecoder("utf8");
    this.head = "";
    this.tail = "";
    this.left = 0;
    this.mark = mark;
    return new Promise((resolve) => {
      this.onMark = resolve;
    });
  }

  add(bytes: Buffer): void {
    // Between runs only background children print; nobody asked for it.
    if (!this.onMark) return;
    let text = this.decoder.write(bytes);
    if (this.left === 0 && this.tail === "") {
      this.head += text;
      if (this.finishAt("head")) return;
      if (this.head.length <= HEAD) return this.onText?.(withoutRunNumbers(text));
      text = this.head.slice(HEAD);
      this.head = this.head.slice(0, HEAD);
    }
    this.tail += text;
    if (this.finishAt("tail")) return;
    if (this.tail.length > 2 * TAIL) {
      this.left += this.tail.length - TAIL;
      this.tail = this.tail.slice(-TAIL);
    }
    this.onText?.(withoutRunNumbers(text));
  }

  private finishAt(part: "head" | "tail"): boolean {
    const text = this[part];
    // The mark is the last thing of a run, so only the end has to be looked at.
    const from = text.indexOf(this.mark, Math.max(0, text.length - 70_000 - this.mark.length));
    if (from === -1) return false;
    this[part] = text.slice(0, from);
    this.onMark?.();
    this.onMark = null;
    return true;
  }

  text(): string {
    const cut = this.tail.length > TAIL ? this.tail.length - TAIL : 0;
    const left = this.left + cut;
    if (left === 0) return withoutRunNumbers(this.head + this.tail);
    const size = left > 1_500_000 ? `${Math.round(left / 1_000_000)} MB` : `${Math.round(left / 1000)} kB`;
    return withoutRunNumbers(`${this.head}\n\n… ${size} of output left out …\n\n${this.tail.slice(cut)}`);
  }
}

/** The driver numbers the runs of a file in its name, which warnings and loggers print. */
function withoutRunNumbers(text: string): string {
  return text.replace(/\u2063\d+\u2063/g, "");
}
