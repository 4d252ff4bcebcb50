const PIECES = /\\[A-Za-z]+\*?|\\.|\$[^$]+\$|[\s\S]/gu;
const SPECIAL = /^[%#&_$]$/;

/**
 * A typed title as LaTeX takes it: formulas and commands stay, characters that would stop the document
 * are escaped.
 */
export function latexTitle(title: string): string {
  const hasPairedBraces = isPaired(title);
  return (title.match(PIECES) ?? [])
    .map((piece) => {
      if (piece.length > 1 && piece.startsWith("$")) return piece.replace(/(?<!\\)[%#&]/g, "\\$&");
      if (SPECIAL.test(piece)) return `\\${piece}`;
      if (piece === "^") return "\\^{}";
      if (piece === "\\") return "\\textbackslash{}";
      if (/^[{}]$/.test(piece) && !hasPairedBraces) return `\\${piece}`;
      return piece;
    })
    .join("");
}

function isPaired(text: string): boolean {
  let depth = 0;
  for (const [brace] of text.replace(/\\./g, "").matchAll(/[{}]/g)) {
    depth += brace === "{" ? 1 : -1;
    if (depth < 0) return false;
  }
  return depth === 0;
}
