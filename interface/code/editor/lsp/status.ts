import type { LspLanguage } from "../../../../bridge/lsp";
import { extensionOfPath, type GrammarName } from "../../../shared/editor/languages";

export interface LspStatus {
  kind: "starting" | "ready" | "slow" | "missing" | "failed";
  text: string;
  /** "host" when the server runs with all rights of the user. */
  backend?: string;
}

export const LABELS: Record<LspLanguage, string> = {
  python: "Python",
  cpp: "C/C++",
  rust: "Rust",
  julia: "Julia",
  r: "R",
};

export function isAlive({ kind }: LspStatus): boolean {
  return kind === "starting" || kind === "ready" || kind === "slow";
}

/** The language whose server knows a grammar's files, or null. */
export function lspLanguageForGrammar(grammar: GrammarName | undefined): LspLanguage | null {
  return grammar && grammar in LABELS ? (grammar as LspLanguage) : null;
}

/** What a server calls the language of a file. */
export function lspLanguageId(language: LspLanguage, filePath: string): string {
  return language === "cpp" && ["c", "h"].includes(extensionOfPath(filePath)) ? "c" : language;
}

/** Says that a server has ended, why, and what still works. */
export function stoppedText(language: LspLanguage, reason: string): string {
  const why = reason
    .replaceAll(/\s+/g, " ")
    .trim()
    .replace(/^\S+ language server /i, "")
    .slice(0, 160);
  const left = language === "python" ? "ruff and the grammar" : "the grammar only";
  return `${LABELS[language]}: language server stopped${why ? ` (${why})` : ""}. Using ${left}.`;
}
