const QUOTE = 0x22;
const COMMA = 0x2c;
const DOT = 0x2e;
const ZERO = 0x30;
const NINE = 0x39;
const COLON = 0x3a;
const OPEN_LIST = 0x5b;
const BACKSLASH = 0x5c;
const CLOSE_LIST = 0x5d;
const OPEN_RECORD = 0x7b;
const CLOSE_RECORD = 0x7d;

const WORD = /^(?:-?\d+(?:\.\d+)?(?:[eE][+-]?\d+)?|true|false|null)$/;

/**
 * Goes through JSON without building what it stands for, which takes a fraction of the time where there are
 * many numbers. Throws where the text is not JSON.
 */
export class JsonCursor {
  private at = 0;

  constructor(private readonly text: Buffer) {}

  isAtList(): boolean {
    return this.next() === OPEN_LIST;
  }

  isAtRecord(): boolean {
    return this.next() === OPEN_RECORD;
  }

  /** Goes past the next value and answers what it stands for. */
  read(): unknown {
    return JSON.parse(this.passed(this.pass).toString("utf8"));
  }

  /** Does what moves the cursor, and answers the text that it went past. */
  passed(move: () => void): Buffer {
    this.next();
    const start = this.at;
    move();
    return this.text.subarray(start, this.at);
  }

  /** Goes past the next value, whatever it is. */
  readonly pass = (): void => {
    const first = this.next();
    if (first === OPEN_LIST) this.list(this.pass);
    else if (first === OPEN_RECORD) this.record(this.pass);
    else if (first === QUOTE) this.passText();
    else this.passWord();
  };

  /** Goes past a list; `entry` goes past each of its values. */
  list(entry: () => void): void {
    this.take(OPEN_LIST);
    if (this.next() !== CLOSE_LIST) {
      entry();
      while (this.next() === COMMA) {
        this.at += 1;
        entry();
      }
    }
    this.take(CLOSE_LIST);
  }

  /** Goes past a record; `member` goes past each of its values. Names are as the text has them, in quotes. */
  record(member: (name: string) => void): void {
    this.take(OPEN_RECORD);
    if (this.next() !== CLOSE_RECORD) {
      this.member(member);
      while (this.next() === COMMA) {
        this.at += 1;
        this.member(member);
      }
    }
    this.take(CLOSE_RECORD);
  }

  /** Throws unless nothing follows. */
  end(): void {
    if (this.next() !== undefined) this.fail();
  }

  private member(work: (name: string) => void): void {
    this.next();
    const start = this.at;
    this.passText();
    const name = this.text.toString("utf8", start, this.at);
    this.take(COLON);
    work(name);
  }

  private passText(): void {
    this.take(QUOTE);
    for (;;) {
      const end = this.text.indexOf(QUOTE, this.at);
      if (end < 0) this.fail();
      let escapes = 0;
      while (this.text[end - 1 - escapes] === BACKSLASH) escapes += 1;
      this.at = end + 1;
      if (escapes % 2 === 0) return;
    }
  }

  private passWord(): void {
    const start = this.at;
    let isPlain = true;
    for (;;) {
      const byte = this.text[this.at] ?? COMMA;
      const isDigit = byte >= ZERO && byte <= NINE;
      if (!isDigit && (byte <= COMMA || byte === CLOSE_LIST || byte === CLOSE_RECORD)) break;
      isPlain &&= isDigit || byte === DOT;
      this.at += 1;
    }
    // Nearly all are such numbers, and looking at each more closely would take as long as all the rest.
    if (isPlain && this.at > start) return;
    if (!WORD.test(this.text.toString("latin1", start, this.at))) this.fail();
  }

  /** Goes past white space and answers the byte after it. */
  private next(): number | undefined {
    let byte = this.text[this.at];
    while (byte === 0x20 || byte === 0x0a || byte === 0x0d || byte === 0x09) byte = this.text[++this.at];
    return byte;
  }

  private take(byte: number): void {
    if (this.next() !== byte) this.fail();
    this.at += 1;
  }

  private fail(): never {
    throw new SyntaxError(`This is not JSON at its byte ${this.at}.`);
  }
}
