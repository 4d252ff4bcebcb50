const HEAD_END = Buffer.from("\r\n\r\n");

/** A message as a language server reads it: behind a header with its length in bytes. */
export function framed(json: string): string {
  return `Content-Length: ${Buffer.byteLength(json)}\r\n\r\n${json}`;
}

/** Takes a server's output in pieces and gives its whole messages. */
export class MessageReader {
  private pieces: Buffer[] = [];
  private held = 0;
  /** How much must be there before another look is worth it. */
  private needed = 0;

  constructor(private readonly onMessage: (json: string) => void) {}

  add(piece: Buffer): void {
    this.pieces.push(piece);
    this.held += piece.length;
    if (this.held < this.needed) return;
    let rest = this.pieces.length === 1 ? piece : Buffer.concat(this.pieces);
    this.needed = 0;
    for (;;) {
      const headEnd = rest.indexOf(HEAD_END);
      if (headEnd === -1) break;
      const start = headEnd + HEAD_END.length;
      const length = Number(/content-length: *(\d+)/i.exec(rest.toString("latin1", 0, headEnd))?.[1] ?? 0);
      if (rest.length < start + length) {
        this.needed = start + length;
        break;
      }
      if (length > 0) this.onMessage(rest.toString("utf8", start, start + length));
      rest = rest.subarray(start + length);
    }
    this.pieces = [rest];
    this.held = rest.length;
  }
}
