/** Mends mathematics as models write it, before it is typeset. */

/** Environments that are a display equation by themselves, and need no delimiters around them. */
const DISPLAY_ENVIRONMENT =
  /(?<!\$)\$+\s*(\\begin\{(equation|align|gather|multline|eqnarray|flalign|alignat|subnumcases|numcases)(\*?)\}(?:(?!\\end\{\2\3\})[\s\S])*\\end\{\2\3\})\s*\$+/g;
const ENVIRONMENT = /\\begin\{([A-Za-z*]+)\}[\s\S]*?\\end\{\1\}/g;
/** Dollars inside a text command are right: they lead back into mathematics. */
const INNER_DELIMITER = /(\\(?:text\w*|mbox)\s*\{[^{}]*\})|\$|\\[()]/g;
const DOLLAR_SPAN = /(\$\$?)(?!\d[^$]*[\s`(]\$)([^$]+)\1(?!\d)/g;

const ARGUMENT = String.raw`\{(?:[^{}]|\{[^{}]*\})*\}|\[[^\[\]]*\]|\([^()]*\)`;
const INNERMOST_COMMAND = /\\[A-Za-z]+(?:\{[^{}]*\}|\[[^[\]]*\]|\([^()]*\))*/g;
const LONG_WORD = /[a-z]{10}/;
const TOKEN = new RegExp(
  [
    String.raw`\\[A-Za-z]+(?:${ARGUMENT})*(?:[_^]\{?[^{}\s]*\}?)*`,
    String.raw`[_^]\{[^{}]*\}`,
    String.raw`[_^][A-Za-z0-9]`,
    String.raw`\d+`,
    String.raw`(?<![A-Za-z])[A-Za-z]{1,5}(?![A-Za-z])`,
    String.raw`[-+*/=()[\],.;:!<>|~^_{}\s]`,
  ].join("|"),
  "g",
);
const LONGEST_WORD = 20;
const JOINED_WORD = /(?<=[a-z])(is|and|the|for|with|that|from|have|are|was|not|but|can|be)(?=[a-z])/gi;

export function repairMath(text: string): string {
  if (typeof text !== "string" || !/[$\\]/.test(text)) return text;
  return text
    .replace(DISPLAY_ENVIRONMENT, "$1")
    .replace(ENVIRONMENT, (environment) =>
      environment.replace(INNER_DELIMITER, (_, textCommand?: string) => textCommand ?? ""),
    )
    .replace(DOLLAR_SPAN, (span, _delimiter: string, body: string) => freeProse(body) ?? span);
}

/** Takes the prose out of a formula, or answers null for one that holds none. */
function freeProse(body: string): string | null {
  if (!LONG_WORD.test(withoutCommands(body))) return null;
  const pieces = cutPieces(body);
  if (pieces.length < 2) return null;
  let result = "";
  let formula = "";
  const closeFormula = (): void => {
    if (formula.trim() !== "") result += `$${formula.trim()}$ `;
    formula = "";
  };
  for (const piece of pieces) {
    if (piece.isMath) {
      formula += piece.text;
    } else {
      closeFormula();
      result += `${loosen(piece.text)} `;
    }
  }
  closeFormula();
  return result.trim();
}

function withoutCommands(body: string): string {
  let before = "";
  let rest = body;
  while (rest !== before) {
    before = rest;
    rest = rest.replace(INNERMOST_COMMAND, "");
  }
  return rest;
}

function cutPieces(body: string): { text: string; isMath: boolean }[] {
  const pieces: { text: string; isMath: boolean }[] = [];
  const addGap = (text: string): void => {
    if (text.trim() !== "") pieces.push({ text, isMath: /\\[A-Za-z]|[\^_]/.test(text) });
  };
  let at = 0;
  for (const match of body.matchAll(TOKEN)) {
    addGap(body.slice(at, match.index));
    pieces.push({ text: match[0], isMath: true });
    at = match.index + match[0].length;
  }
  addGap(body.slice(at));
  return pieces;
}

/** Parts words that lost their blanks inside a formula. Shorter runs are words: "distribution" holds "is". */
function loosen(prose: string): string {
  if (prose.length <= LONGEST_WORD || /\s/.test(prose)) return prose;
  return prose.replace(/([a-z])([A-Z])/g, "$1 $2").replace(JOINED_WORD, " $1 ");
}
