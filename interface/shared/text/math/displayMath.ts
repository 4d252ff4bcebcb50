/** Rewrites numbered display environments into ones that can be typeset on their own. */

const NUMBERED = [
  "equation",
  "align",
  "gather",
  "multline",
  "eqnarray",
  "flalign",
  "alignat",
  "subnumcases",
  "numcases",
];
/**
 * The body of these opens with a braced argument, which parseDisplayWrapper cuts off so that it is
 * not taken for part of the equation.
 */
const WITH_ARGUMENT = ["alignat", "numcases", "subnumcases"];

/** The TeX of one display equation, without its delimiters, in a form that display mode accepts. */
export function normalizeDisplayMath(tex: string): string {
  const text = tex.trim();
  if (text === "") return "";
  // Labels and tags go first: a label after the closing \end would keep parseDisplayWrapper from
  // recognising the environment, which has to reach the end of the text.
  const { body, env, arg } = parseDisplayWrapper(stripLabelsAndTags(text));
  const cells = wrapDollarCells(body.trim());
  // The argument, such as "f =", moves in front of the cases. When it is absent or blank, the
  // cases stand alone.
  if (env === "numcases" || env === "subnumcases") {
    const cases = wrap("cases", cells);
    return arg?.trim() ? `${arg.trim()} ${cases}` : cases;
  }
  // Marks inside an inner matrix or cases do not count, so a lone matrix is returned without
  // another environment around it.
  const marks = topLevelMarks(cells);
  if (marks.some((mark) => mark.kind === "cell")) {
    // Only a plain number is kept as the column count; with anything else the cells go into
    // aligned, which needs none.
    const columns = env === "alignat" ? /^\s*(\d+)\s*$/.exec(arg ?? "")?.[1] : undefined;
    return columns ? wrap("alignedat", cells, `{${columns}}`) : wrap("aligned", cells);
  }
  return marks.length > 0 ? wrap("gathered", cells) : cells;
}

function wrap(name: string, text: string, argument = ""): string {
  return `\\begin{${name}}${argument} ${text} \\end{${name}}`;
}

/**
 * For a row break, `at` is the index of the first of its two backslashes.
 */
interface Mark {
  kind: "cell" | "row";
  at: number;
}

/** The ampersands and row breaks that belong to no inner group or environment. */
export function topLevelMarks(text: string): Mark[] {
  const marks: Mark[] = [];
  // Sticky, so it matches only at the backslash being looked at. A failed match resets lastIndex,
  // hence it is set before each try.
  const environment = /\\(begin|end)\s*\{[^{}]{0,50}\}/y;
  let depth = 0;
  for (let at = 0; at < text.length; at++) {
    const character = text.charAt(at);
    if (character === "\\") {
      environment.lastIndex = at;
      const match = environment.exec(text);
      if (match) {
        depth = Math.max(0, depth + (match[1] === "begin" ? 1 : -1));
        at += match[0].length - 1;
      } else {
        if (text.charAt(at + 1) === "\\" && depth === 0) marks.push({ kind: "row", at });
        // Skips the escaped character, so that \& is no cell mark, \{ opens no group and the
        // second backslash of a row break is not read again.
        at += 1;
      }
    } else if (character === "{") {
      depth += 1;
    } else if (character === "}") {
      // Held at zero, or one stray closing brace would hide every later mark.
      depth = Math.max(0, depth - 1);
    } else if (character === "&" && depth === 0) {
      marks.push({ kind: "cell", at });
    }
  }
  return marks;
}

/** The position after the brace that closes the one at `at`, or null. */
function matchBrace(text: string, at: number): number | null {
  if (text.charAt(at) !== "{") return null;
  let depth = 0;
  for (let next = at; next < text.length; next++) {
    const character = text.charAt(next);
    if (character === "\\") next += 1;
    else if (character === "{") depth += 1;
    else if (character === "}" && --depth === 0) return next + 1;
  }
  return null;
}

export function stripLabelsAndTags(text: string): string {
  let result = "";
  let from = 0;
  for (const match of text.matchAll(/\\(?:label|tag\*?)\s*(?=\{)/g)) {
    // A label inside a tag that was just cut is already gone.
    if (match.index < from) continue;
    const end = matchBrace(text, match.index + match[0].length);
    // A command whose brace never closes stays in the text.
    if (end === null) continue;
    result += text.slice(from, match.index);
    from = end;
  }
  return (result + text.slice(from)).replace(/\\(?:nonumber|notag)(?![A-Za-z])/g, "");
}

/**
 * `env` is the environment's name without its star, the opening delimiter, or null when nothing
 * was recognised. `arg` has lost its braces.
 */
interface DisplayWrapper {
  body: string;
  env: string | null;
  arg: string | null;
}

/** What stands around the equation: delimiters, a numbered environment with its argument, or nothing. */
export function parseDisplayWrapper(source: string): DisplayWrapper {
  const text = source.trim();
  // The length keeps "$$" alone from being both opener and closer.
  if (text.length >= 4 && text.startsWith("$$") && text.endsWith("$$")) {
    return { body: text.slice(2, -2).trim(), env: "$$", arg: null };
  }
  if (text.length >= 4 && text.startsWith("\\[") && text.endsWith("\\]")) {
    return { body: text.slice(2, -2).trim(), env: "\\[", arg: null };
  }
  const bare = { body: text, env: null, arg: null };
  const name = /^\\begin\s*\{([a-z]+)\*?\}/.exec(text);
  if (!name?.[1] || !NUMBERED.includes(name[1])) return bare;
  const ends = [...text.matchAll(new RegExp(String.raw`\\end\s*\{${name[1]}\*?\}`, "g"))];
  const end = ends[0];
  // With two environments in a row, the first \begin does not belong to the last \end, so the text
  // is left whole.
  if (ends.length !== 1 || !end || end.index + end[0].length !== text.length) return bare;
  const body = text.slice(name[0].length, end.index).trim();
  const argumentEnd = WITH_ARGUMENT.includes(name[1]) ? matchBrace(body, 0) : null;
  return argumentEnd === null
    ? { body, env: name[1], arg: null }
    : { body: body.slice(argumentEnd).trim(), env: name[1], arg: body.slice(1, argumentEnd - 1) };
}

/**
 * Not global, so repeated tests keep no position between cells.
 */
const DOLLAR = /(?<!\\)\$/;

/** Cells that hold dollar signs are text with mathematics in it. */
function wrapDollarCells(body: string): string {
  if (!DOLLAR.test(body)) return body;
  const rows: string[][] = [[]];
  let from = 0;
  for (const mark of topLevelMarks(body)) {
    rows.at(-1)?.push(body.slice(from, mark.at));
    from = mark.at + 1;
    if (mark.kind === "row") {
      // Steps over the second backslash and an optional spacing: for "\\[2pt]" that is 1 + 5
      // characters beyond the first backslash. The spacing is dropped.
      from += 1 + (/^\s*\[[^\]]*\]/.exec(body.slice(from + 1))?.[0].length ?? 0);
      rows.push([]);
    }
  }
  rows.at(-1)?.push(body.slice(from));
  const lines = rows.map((cells) =>
    cells.map((cell) => (DOLLAR.test(cell) ? `\\text{${cell.trim()}}` : cell)).join("&"),
  );
  // A row break at the very end leaves an empty last row.
  if (lines.at(-1)?.trim() === "") lines.pop();
  return lines.join(" \\\\ ");
}
