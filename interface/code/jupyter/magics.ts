export interface MagicStripResult {
  /** What a plain Python runs; line numbers stay. */
  code: string;
  /** The lines that were left out and are to be reported. */
  skipped: string[];
  /** The whole cell is for another program. */
  skippedCell: boolean;
}

/** These ask for what happens here anyway. */
const SILENT_IPYTHON_MAGICS =
  /^(%matplotlib|%config\s+InlineBackend|%load_ext\s+autoreload|%autoreload)(?!\w)/;

/**
 * Makes IPython's own lines harmless for a plain Python. Only where a statement can begin is "%" or "!"
 * such a line; inside strings and brackets it is Python.
 */
export function stripIpythonMagics(code: string): MagicStripResult {
  const lines = code.split("\n");
  const first = lines.findIndex((line) => line.trim() !== "");
  const opening = lines[first]?.trim() ?? "";
  if (opening.startsWith("%%")) {
    if (!/^%%time(?!\w)/.test(opening)) return { code: "", skipped: [opening], skippedCell: true };
    lines[first] = "";
    return { code: lines.join("\n"), skipped: [], skippedCell: false };
  }
  const skipped: string[] = [];
  const reader = new StatementReader();
  const kept = lines.map((line) => {
    const text = line.trimStart();
    if (!reader.isAtStatement() || !/^[%!]/.test(text)) {
      reader.read(line);
      return line;
    }
    if (!SILENT_IPYTHON_MAGICS.test(text)) skipped.push(text);
    return `${line.slice(0, line.length - text.length)}pass`;
  });
  return { code: kept.join("\n"), skipped, skippedCell: false };
}

/** Follows Python's strings, brackets and continued lines, so far as to know where a statement can begin. */
class StatementReader {
  private quote: string | null = null;
  private depth = 0;
  private isContinued = false;

  isAtStatement(): boolean {
    return this.quote === null && this.depth === 0 && !this.isContinued;
  }

  read(line: string): void {
    this.isContinued = false;
    for (let at = 0; at < line.length; at += 1) {
      const character = line[at] ?? "";
      if (character === "\\") {
        if (at === line.length - 1) this.isContinued = true;
        at += 1;
      } else if (this.quote !== null) {
        if (line.startsWith(this.quote, at)) {
          at += this.quote.length - 1;
          this.quote = null;
        }
      } else if (character === "#") break;
      else if (character === '"' || character === "'") {
        this.quote = line.startsWith(character.repeat(3), at) ? character.repeat(3) : character;
        at += this.quote.length - 1;
      } else if ("([{".includes(character)) this.depth += 1;
      else if (")]}".includes(character)) this.depth = Math.max(0, this.depth - 1);
    }
    // A string in single quotes ends with its line unless the line is continued.
    if (this.quote?.length === 1 && !this.isContinued) this.quote = null;
  }
}
