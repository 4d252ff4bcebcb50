import { nextEquation, nextFence, type Fence } from "../../../../bridge/rules/equations";
import { keepRows, parseMarkdownTable, type Table } from "./table";

/** Every line that is not empty is a block of its own, but for code, tables and display equations. */
export type Block =
  | { kind: "heading"; level: 2 | 3 | 4 | 5; text: string }
  | { kind: "bullet"; indent: number; text: string }
  | { kind: "numbered"; indent: number; marker: string; text: string }
  | { kind: "quote" | "paragraph"; text: string }
  | { kind: "rule" | "gap" }
  | { kind: "table"; table: Table; source: string }
  | { kind: "code"; info: string; code: string; isOpen: boolean }
  | { kind: "equation"; source: string; number: number };

/**
 * A text read into blocks, in groups that keep their identity from one reading to the next as long as
 * their blocks do.
 */
export interface Reading {
  text: string;
  groups: readonly (readonly Block[])[];
  /** What more text cannot change: how far it goes, and the blocks and equations in it. */
  settled: { end: number; blocks: number; equations: number };
}

const GROUP_SIZE = 8;
const NOTHING: Reading = { text: "", groups: [], settled: { end: 0, blocks: 0, equations: 0 } };

/** Reads a text, going on from an earlier reading when that one's settled part still begins it. */
export function readBlocks(text: string, earlier: Reading = NOTHING): Reading {
  if (text === earlier.text) return earlier;
  const goesOn = text.startsWith(earlier.text.slice(0, earlier.settled.end));
  const { settled } = goesOn ? earlier : NOTHING;
  const reader = new BlockReader(text, settled);
  reader.readAll();

  const full = Math.floor(settled.blocks / GROUP_SIZE);
  const groups = earlier.groups.slice(0, full);
  const rest = [...(earlier.groups[full]?.slice(0, settled.blocks % GROUP_SIZE) ?? []), ...reader.blocks];
  for (let at = 0; at < rest.length; at += GROUP_SIZE) {
    groups.push(keepEqual(rest.slice(at, at + GROUP_SIZE), earlier.groups[groups.length]));
  }
  return { text, groups, settled: reader.settled };
}

/** Blocks that read as before stay the same objects, so that they are not drawn again. */
function keepEqual(blocks: readonly Block[], before: readonly Block[] = []): readonly Block[] {
  const kept = blocks.map((block, index) => {
    const old = before[index];
    if (old && isSameBlock(old, block)) return old;
    return old?.kind === "table" && block.kind === "table"
      ? { ...block, table: keepRows(block.table, old.table) }
      : block;
  });
  return kept.length === before.length && kept.every((block, index) => block === before[index])
    ? before
    : kept;
}

function isSameBlock(a: Block, b: Block): boolean {
  if (a === b) return true;
  const before = new Map(Object.entries(a));
  return Object.entries(b).every(
    ([field, value]) => typeof value === "object" || before.get(field) === value,
  );
}

class BlockReader {
  /** Those after the settled part of the earlier reading. */
  readonly blocks: Block[] = [];
  private at: number;
  private equations: number;
  /** From here on an equation may have opened that the text has not closed yet. */
  private waits = Infinity;

  constructor(
    private readonly text: string,
    private readonly start: Reading["settled"],
    public settled = start,
  ) {
    this.at = start.end;
    this.equations = start.equations;
  }

  readAll(): void {
    while (this.at < this.text.length) {
      const fence = nextFence(this.text, this.at);
      this.readStretch(fence?.start ?? this.text.length, fence !== null);
      if (fence) this.readCode(fence);
    }
  }

  /** Reads the lines and equations of a stretch without code. */
  private readStretch(end: number, isClosed: boolean): void {
    while (this.at < end) {
      const { span, waits } = nextEquation(this.text, this.at, end);
      if (waits !== null && !isClosed) this.waits = Math.min(this.waits, waits);
      this.readLines(span?.start ?? end);
      if (!span) return;
      this.equations += 1;
      this.blocks.push({
        kind: "equation",
        source: this.text.slice(span.start, span.end),
        number: this.equations,
      });
      this.at = this.afterBlanks(span.end);
      this.settle();
    }
  }

  private readCode(opening: Fence): void {
    const info = this.text.slice(opening.start, opening.end).trim().slice(opening.length).trim();
    const from = Math.min(opening.end + 1, this.text.length);
    const closing = nextFence(this.text, from, opening);
    const code = this.text.slice(from, closing ? closing.start : undefined);
    this.blocks.push({
      kind: "code",
      info,
      code: closing ? code.replace(/\n$/, "") : code,
      isOpen: !closing,
    });
    this.at = closing ? Math.min(closing.end + 1, this.text.length) : this.text.length;
    if (closing) this.settle();
  }

  private readLines(end: number): void {
    if (this.at >= end) return;
    const lines = this.text.slice(this.at, end).split("\n").flatMap(cutLine);
    // The break before a fence or the end makes no line of its own.
    if (lines.at(-1) === "") lines.pop();
    for (let index = 0; index < lines.length;) {
      const found = parseMarkdownTable(lines, index);
      const taken = lines.slice(index, index + (found?.consumed ?? 1));
      const source = taken.join("\n");
      this.blocks.push(found ? { kind: "table", table: found.table, source } : blockOfLine(source));
      index += taken.length;
      this.at = Math.min(this.at + source.length + 1, end);
      if (!found || found.ended || end < this.text.length) this.settle();
    }
  }

  /** What follows an equation on its own line counts only when it is not blank. */
  private afterBlanks(from: number): number {
    const rest = /[^\S\n]*(?:\n|$)/y;
    rest.lastIndex = from;
    return rest.test(this.text) ? rest.lastIndex : from;
  }

  /** More text cannot change what was read so far, when another whole line follows it. */
  private settle(): void {
    if (this.at > this.waits) return;
    if (!this.text.includes("\n", this.at) && this.text.length - this.at < LONGEST_LINE) return;
    this.settled = {
      end: this.at,
      blocks: this.start.blocks + this.blocks.length,
      equations: this.equations,
    };
  }
}

/** A longer line is several paragraphs: some models repeat themselves without end, and never break a line. */
const LONGEST_LINE = 10_000;

function cutLine(line: string): string[] {
  const parts: string[] = [];
  let rest = line;
  while (rest.length > LONGEST_LINE) {
    const before = rest.lastIndexOf(" ", LONGEST_LINE);
    const at = before > 0 ? before : rest.indexOf(" ", LONGEST_LINE);
    if (at < 0) break;
    parts.push(rest.slice(0, at));
    rest = rest.slice(at + 1);
  }
  return [...parts, rest];
}

const INDENT = 12;

function blockOfLine(line: string): Block {
  const text = line.trim();
  const blanks = /^\s*/.exec(line)?.[0].replaceAll("\t", "    ").length ?? 0;
  const indent = Math.min(blanks, 4) * INDENT;
  if (text === "") return { kind: "gap" };
  if (text === "---" || text === "***") return { kind: "rule" };
  const heading = /^(#{1,6})\s+(.*)$/.exec(text);
  if (heading) {
    const level = Math.min((heading[1] ?? "").length + 1, 5) as 2 | 3 | 4 | 5;
    return { kind: "heading", level, text: heading[2] ?? "" };
  }
  const bullet = /^[-*•](?:\s+(.*))?$/.exec(text);
  if (bullet) return { kind: "bullet", indent, text: bullet[1] ?? "" };
  const numbered = /^(\d+\.)\s+(.*)$/.exec(text);
  if (numbered) return { kind: "numbered", indent, marker: numbered[1] ?? "", text: numbered[2] ?? "" };
  if (/^>(\s|$)/.test(text)) return { kind: "quote", text: text.slice(2) };
  return { kind: "paragraph", text: line };
}
