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
  /** The last characters, in which the mark may have begun. */
  private recent = "";
  private onMark: (() => void) | null = null;
  private onText: ((text: string) => void) | undefined;

  /** Starts anew and answers when the mark has arrived. */
  begin(mark: string, onText?: (text: string) => void): Promise<void> {
    this.onText = onText;
    this.decoder = new StringDecoder("utf8");
    this.head = "";
    this.tail = "";
    this.left = 0;
    this.mark = mark;
    this.recent = "";
    return new Promise((resolve) => {
      this.onMark = resolve;
    });
  }

  add(bytes: Buffer): void {
    // Between runs only background children print; nobody asked for it.
    if (!this.onMark) return;
    const text = this.decoder.write(bytes);
    this.keep(text);
    const end = this.recent + text;
    const at = end.indexOf(this.mark);
    this.recent = end.slice(1 - this.mark.length);
    if (at === -1) return this.onText?.(withoutRunNumbers(text));
    this.drop(end.length - at);
    this.onMark();
    this.onMark = null;
  }

  private keep(text: string): void {
    const free = HEAD - this.head.length;
    if (free > 0) this.head += text.slice(0, free);
    if (free >= text.length) return;
    this.tail += text.slice(Math.max(0, free));
    if (this.tail.length <= 2 * TAIL) return;
    this.left += this.tail.length - TAIL;
    this.tail = this.tail.slice(-TAIL);
  }

  /** Takes the mark, and what came after it, from the end. */
  private drop(count: number): void {
    const inHead = Math.max(0, count - this.tail.length);
    this.tail = this.tail.slice(0, Math.max(0, this.tail.length - count));
    if (inHead > 0) this.head = this.head.slice(0, this.head.length - inHead);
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
