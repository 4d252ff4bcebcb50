/** An answer that is JSON already. Large files reach the window without being read and written on the way. */
export class JsonText<Value> {
  /** Only says what the text stands for. */
  declare readonly value?: Value;
  readonly text: Buffer;

  constructor(...parts: (string | Buffer)[]) {
    this.text = Buffer.concat(parts.map((part) => (typeof part === "string" ? Buffer.from(part) : part)));
  }
}
