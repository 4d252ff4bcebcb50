export type Alignment = "left" | "center" | "right" | null;

export interface Table {
  header: string[];
  align: Alignment[];
  /** Each exactly as wide as the header. */
  rows: string[][];
}

export interface FoundTable {
  table: Table;
  /** How many lines the table takes. */
  consumed: number;
  /** False while the lines that follow the text could still belong to it. */
  ended: boolean;
}

const DELIMITER_CELL = /^\s*:?-+:?\s*$/;

export function isTableRow(line: string): boolean {
  const trimmed = line.trim();
  return (
    trimmed !== "" &&
    (trimmed.startsWith("|") || (trimmed.includes("|") && splitTableRow(trimmed).length > 1))
  );
}

function isDelimiterRow(line: string): boolean {
  return line.includes("|") && splitTableRow(line).every((cell) => DELIMITER_CELL.test(cell));
}

/** The table that starts at this line, or null. */
export function parseMarkdownTable(lines: string[], index: number): FoundTable | null {
  const [head, rule] = [lines[index], lines[index + 1]];
  if (head === undefined || rule === undefined || !isTableRow(head) || !isDelimiterRow(rule)) return null;
  const header = splitTableRow(head);
  const rules = splitTableRow(rule);
  const rows: string[][] = [];
  let at = index + 2;
  let ended = false;
  while (at < lines.length) {
    let next = at;
    while (next < lines.length && lines[next]?.trim() === "") next++;
    if (next === lines.length) break;
    const line = lines[next] ?? "";
    if (!isTableRow(line) || isDelimiterRow(line)) {
      ended = true;
      break;
    }
    const cells = splitTableRow(line);
    rows.push(header.map((_, column) => cells[column] ?? ""));
    at = next + 1;
  }
  const align = header.map((_, column) => alignmentOf(rules[column]));
  return { table: { header, align, rows }, consumed: at - index, ended };
}

/** The table with those rows of an earlier reading that are still the same, so that they are not drawn again. */
export function keepRows(table: Table, before: Table): Table {
  const keep = <T>(list: T[], old: T[] = []): T[] =>
    list.length === old.length && list.every((value, index) => value === old[index]) ? old : list;
  return {
    header: keep(table.header, before.header),
    align: keep(table.align, before.align),
    rows: table.rows.map((row, index) => keep(row, before.rows[index])),
  };
}

function alignmentOf(cell = ""): Alignment {
  const rule = cell.trim();
  if (rule.endsWith(":")) return rule.startsWith(":") ? "center" : "right";
  return rule.startsWith(":") ? "left" : null;
}

/** Bars inside formulas and code, and behind a backslash, do not part cells. */
export function splitTableRow(line: string): string[] {
  const row = line
    .trim()
    .replace(/^\|/, "")
    .replace(/(?<!\\)\|$/, "");
  const cells: string[] = [];
  let cell = "";
  let inDollars = false;
  let inParentheses = false;
  for (let at = 0; at < row.length; at++) {
    const character = row.charAt(at);
    const code = character === "`" && !inDollars && codeAt(row, at);
    if (code) {
      cell += code.replaceAll("\\|", "|");
      at += code.length - 1;
    } else if (character === "\\") {
      const next = row.charAt(++at);
      if (next === "(" && !inDollars) inParentheses = true;
      if (next === ")") inParentheses = false;
      cell += next === "|" ? "|" : character + next;
    } else if (character === "|" && !inDollars && !inParentheses) {
      cells.push(cell.trim());
      cell = "";
    } else {
      if (character === "$" && !inParentheses) inDollars = !inDollars;
      cell += character;
    }
  }
  cells.push(cell.trim());
  return cells;
}

function codeAt(row: string, at: number): string | null {
  const code = /(`+)(?!`).*?(?<!`)\1(?!`)/y;
  code.lastIndex = at;
  return code.exec(row)?.[0] ?? null;
}
