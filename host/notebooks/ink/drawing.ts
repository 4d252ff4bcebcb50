/** How a model is asked to redraw a sketch, and how its reply becomes a drawing without scripts. */
export function drawingInstruction(width: number, height: number): string {
  return (
    "You redraw a researcher's hand-drawn diagram as clean SVG. Keep its content, arrangement and labels; straighten " +
    "lines, close shapes and align text. Correct only what is plainly a slip, and name each correction. " +
    `Reply with one <svg> element with viewBox="0 0 ${Math.round(width)} ${Math.round(height)}", without scripts, ` +
    "external files or style sheets, in dark strokes on a clear ground. After it, write each correction on a line of " +
    "its own that begins with CORRECTED:. If the picture holds no drawing, reply with the single word ILLEGIBLE."
  );
}

/** Null when the reply holds no drawing. */
export function readDrawing(reply: string): { svg: string; corrections: string[] } | null {
  const svg = /<svg[\s>][\s\S]*<\/svg>/i.exec(reply)?.[0];
  if (!svg) return null;
  const corrections = [...reply.matchAll(/^\W*CORRECTED:\s*(.+)$/gm)].map(([, text = ""]) =>
    text.trim().replace(/\.$/, ""),
  );
  return { svg: withoutScripts(svg), corrections };
}

/** The page shows drawings as pictures, in which nothing runs; files made from them must be as harmless. */
function withoutScripts(svg: string): string {
  return svg
    .replace(/<(script|foreignObject|iframe)\b(?:[^>]*\/>|[\s\S]*?<\/\1\s*>)/gi, "")
    .replace(/\son\w+\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/gi, "")
    .replace(/\s(?:xlink:)?href\s*=\s*(?:"(?!#|data:image\/)[^"]*"|'(?!#|data:image\/)[^']*')/gi, "");
}
