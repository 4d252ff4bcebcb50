import { escapeLatexText, unescapeLatexText } from "./escape";

/** Emphasis, bold and typewriter text as Markdown; what would not come back the same stays as it is. */
export function convertInlineCommands(text: string): string {
  return text.replace(/\\(emph|textbf|texttt)\{([^{}]*)\}/g, convert);
}

function convert(whole: string, command: string, argument: string): string {
  if (argument === "") return whole;
  if (command === "emph") return `*${argument}*`;
  if (command === "textbf") return `**${argument}**`;
  const plain = unescapeLatexText(argument);
  return escapeLatexText(plain) === argument ? `\`${plain}\`` : whole;
}
