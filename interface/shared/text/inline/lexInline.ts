import { Marked, type MarkedExtension, type Token, type Tokens } from "marked";
import { equationEnd } from "../../../../bridge/rules/equations";
import { repairMath } from "../math/repairMath";

/** A formula of a line. `source` is what stood between its delimiters. */
export interface FormulaToken {
  type: "formula";
  raw: string;
  isDisplay: boolean;
  tex: string;
  source: string;
}

/** A formula that turned out to hold prose as well. */
export interface MendedToken {
  type: "mended";
  raw: string;
  tokens: Token[];
}

/** A link or a picture in Markdown's own form. */
export interface ReferenceToken {
  type: "reference";
  raw: string;
  isPicture: boolean;
  label: string;
  target: string;
  tokens: Token[];
}

/** A drive path that stands in the text. */
export interface PathToken {
  type: "path";
  raw: string;
}

export type InlineToken =
  | FormulaToken
  | MendedToken
  | ReferenceToken
  | PathToken
  | Tokens.Text
  | Tokens.Escape
  | Tokens.Codespan
  | Tokens.Strong
  | Tokens.Em
  | Tokens.Link
  | Tokens.Br;

/** Dollar signs of prices, as in "from $5 to $10", make no formula. */
const FORMULA =
  /\$\$(?<dollars>[\s\S]+?)\$\$|\$(?!\d[^$\n]*[\s`(]\$)(?<dollar>[^$\n]+)\$(?!\d)|\\\[(?<bracket>[\s\S]+?)\\\]|\\\((?<parenthesis>[^\n]+?)\\\)/;
const FORMULA_HERE = new RegExp(`^(?:${FORMULA.source})`);
const FORMULAS = new RegExp(FORMULA.source.replaceAll(/\?<\w+>/g, ""), "g");
const FORMULA_START = /\$|\\[([]|\\begin\{/;
const ENVIRONMENT_HERE = /^\\begin\{[A-Za-z*]+\}/;
const REFERENCE_HERE =
  /^(!?)\[((?:[^[\]]|\[[^[\]]*\])*)\]\(\s*((?:[^()\n]|\([^()\n]*\))+?)(?:\s+"[^"\n]*")?\s*\)/;
const PATH_HERE = /^[A-Za-z]:\\[^<)\s]+/;
const PATH_START = /(?<![^\s(])[A-Za-z]:\\/;

const plain = lexerWith((raw) => readFormula(raw));
const mending = lexerWith((raw) => {
  const mended = repairMath(raw);
  return mended === raw ? readFormula(raw) : { type: "mended", raw, tokens: plain(mended) };
});

/** The parts of one line or cell. Formulas in it are mended first. */
export function lexInline(text: string): InlineToken[] {
  return mending(text) as InlineToken[];
}

function lexerWith(formula: (raw: string) => FormulaToken | MendedToken): (text: string) => Token[] {
  const off = (): undefined => undefined;
  const extension: MarkedExtension = {
    hooks: {
      // An asterisk inside a formula emphasises nothing.
      emStrongMask: (text) =>
        FORMULA_START.test(text) ? text.replace(FORMULAS, (match) => "a".repeat(match.length)) : text,
    },
    tokenizer: {
      link: off,
      reflink: off,
      tag: off,
      del: off,
      url(text) {
        return /^https?:/i.test(text) ? false : undefined;
      },
      emStrong(text) {
        return text.startsWith("*") ? false : undefined;
      },
    },
    extensions: [
      {
        name: "formula",
        level: "inline",
        start: (text) => startOf(FORMULA_START, text),
        tokenizer(text) {
          const raw = formulaHere(text);
          return raw === null ? undefined : formula(raw);
        },
      },
      {
        name: "reference",
        level: "inline",
        tokenizer(text) {
          const match = REFERENCE_HERE.exec(text);
          if (!match) return undefined;
          const [raw, mark, label = "", target = ""] = match;
          const isPicture = mark === "!";
          return {
            type: "reference",
            raw,
            isPicture,
            label,
            target: target.trim(),
            tokens: isPicture ? [] : this.lexer.inlineTokens(label),
          };
        },
      },
      {
        // The one tag that is read: the cells of a table have no other way to begin a new line.
        name: "break",
        level: "inline",
        tokenizer(text) {
          const raw = /^<br\s*\/?>/i.exec(text)?.[0];
          return raw ? { type: "br", raw } : undefined;
        },
      },
      {
        name: "path",
        level: "inline",
        start: (text) => startOf(PATH_START, text),
        tokenizer(text, before) {
          const raw = PATH_HERE.exec(text)?.[0];
          if (!raw || !/[\s(]/.test(before.at(-1)?.raw.at(-1) ?? " ")) return undefined;
          return { type: "path", raw };
        },
      },
    ],
  };
  const marked = new Marked(extension);
  return (text) => marked.Lexer.lexInline(text, marked.defaults);
}

/** How far ahead is looked at once. The lexer asks at every mark in a line, and a line can be a megabyte. */
const AHEAD = 1000;

/** Where the pattern is next, or a blank before which it is not. */
function startOf(pattern: RegExp, text: string): number | undefined {
  const near = text.slice(0, AHEAD);
  const at = near.search(pattern);
  if (at >= 0) return at;
  const blank = text.length > AHEAD ? near.lastIndexOf(" ") : -1;
  return blank > 0 ? blank : undefined;
}

/** Where a formula opens in a line that does not close it, or null. Prices open none. */
export function formulaOpensAt(line: string): number | null {
  const rest = line.replace(/`[^`]*`/g, blank).replace(FORMULAS, blank);
  const at = rest.search(/\$(?!\d+[\s.,]|\d*$)|\\\(/);
  return at < 0 ? null : at;
}

function blank(text: string): string {
  return " ".repeat(text.length);
}

function formulaHere(text: string): string | null {
  const first = text.charAt(0);
  if (first !== "$" && first !== "\\") return null;
  const environment = ENVIRONMENT_HERE.exec(text)?.[0];
  if (environment) {
    const end = equationEnd(text, 0, environment);
    return end === null ? null : text.slice(0, end);
  }
  return FORMULA_HERE.exec(text)?.[0] ?? null;
}

function readFormula(raw: string): FormulaToken {
  const { dollars, dollar, bracket, parenthesis } = FORMULA_HERE.exec(raw)?.groups ?? {};
  const inner = dollar ?? parenthesis;
  if (inner !== undefined)
    return { type: "formula", raw, isDisplay: false, tex: cleanInline(inner), source: inner };
  const source = raw.startsWith("\\begin") ? raw : (dollars ?? bracket ?? raw);
  return { type: "formula", raw, isDisplay: true, tex: source.trim(), source };
}

/** Punctuation that slipped between the delimiters and the formula. */
function cleanInline(inner: string): string {
  const text = inner.trim();
  return text.replace(/^[,.:;]+(?=\\)/, "").replace(/[,.:;]+$/, "") || text;
}
