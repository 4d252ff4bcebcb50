/**
 * Escapes plain text for LaTeX and reads it back. These three need a command, as a backslash
 * before them would mean something else.
 */
const COMMANDS: Record<string, string> = {
  "\\": "\\textbackslash{}",
  "~": "\\textasciitilde{}",
  "^": "\\textasciicircum{}",
};

/** Text as LaTeX's body takes it, every special character as itself. */
export function escapeLatexText(text: string): string {
  // A single pass, so the braces of an inserted command are not escaped in turn.
  return text.replace(/[\\~^&%$#_{}]/g, (character) => COMMANDS[character] ?? `\\${character}`);
}

export function unescapeLatexText(text: string): string {
  return text
    .replaceAll("\\textbackslash{}", "\\")
    .replaceAll("\\textasciitilde{}", "~")
    .replaceAll("\\textasciicircum{}", "^")
    .replace(/\\([&%$#_{}])/g, "$1")
    .trim();
}
