/** A change to a file as a model writes it: the old lines, and what stands there instead. */
export const replacementFormat = `Write each change as a block in exactly this form:
<<<<<<< FIND
lines copied exactly from the file, enough of them to occur only once
=======
the lines that replace them
>>>>>>> REPLACE
Copy the indentation. Never repeat the whole file.`;

const BLOCK = /^<{5,} ?FIND[^\n]*\n([\s\S]*?)^={5,}[^\n]*\n([\s\S]*?)^>{5,} ?REPLACE/gm;

export interface Replacement {
  find: string;
  replace: string;
}

export function readReplacements(reply: string): Replacement[] {
  return [...reply.matchAll(BLOCK)].map(([, find = "", replace = ""]) => ({ find, replace }));
}

/** The changed text, or null when a block does not fit exactly one place: half a fix is none. */
export function applyReplacements(text: string, replacements: readonly Replacement[]): string | null {
  let changed = text;
  for (const { find, replace } of replacements) {
    const place = onlyPlaceOf(changed, find);
    if (!place) return null;
    const isAtEnd = place.end === changed.length && !changed.endsWith("\n");
    const inserted = isAtEnd ? replace.replace(/\n$/, "") : replace;
    changed = changed.slice(0, place.start) + inserted + changed.slice(place.end);
  }
  return changed;
}

/** Models lose blanks at the ends of lines, so lines are compared without them. */
function onlyPlaceOf(text: string, find: string): { start: number; end: number } | null {
  const wanted = find
    .replace(/\n$/, "")
    .split("\n")
    .map((line) => line.trimEnd());
  if (wanted.every((line) => line === "")) return null;
  const lines = text.split("\n");
  const starts: number[] = [];
  for (let at = 0; at + wanted.length <= lines.length; at += 1) {
    if (wanted.every((line, index) => lines[at + index]?.trimEnd() === line)) starts.push(at);
  }
  const [first] = starts;
  if (first === undefined || starts.length > 1) return null;
  const start = lines.slice(0, first).join("\n").length + (first > 0 ? 1 : 0);
  const length = lines.slice(first, first + wanted.length).join("\n").length;
  return { start, end: Math.min(text.length, start + length + 1) };
}
