import { useMemo } from "react";

const LINES_TOGETHER = 200;
const CHARACTERS_TOGETHER = 20_000;
const LINE_HEIGHT = 18;
/** Only for the guess how high a part is that nobody has seen yet. */
const USUAL_WIDTH = 110;

interface Part {
  lines: string[];
  rows: number;
}

/** What a program printed. Of long texts only the part in view is laid out. */
export function PrintedText({ text }: { text: string }) {
  const parts = useMemo(() => partsOf(text), [text]);
  return parts.map(({ lines, rows }, index) => (
    <pre
      key={index}
      style={{ contentVisibility: "auto", containIntrinsicHeight: `auto ${rows * LINE_HEIGHT}px` }}
      className="font-mono text-secondary leading-[18px] break-words whitespace-pre-wrap select-text"
    >
      {lines.join("\n")}
    </pre>
  ));
}

function partsOf(text: string): Part[] {
  const parts: Part[] = [];
  let part: Part = { lines: [], rows: 0 };
  parts.push(part);
  let room = CHARACTERS_TOGETHER;
  for (const line of text.replace(/\n$/, "").split("\n").map(lastWritten)) {
    // A line of a megabyte goes on in the next part.
    for (let at = 0; at === 0 || at < line.length; at += CHARACTERS_TOGETHER) {
      const piece = line.slice(at, at + CHARACTERS_TOGETHER);
      if (room < piece.length || part.lines.length === LINES_TOGETHER) {
        parts.push((part = { lines: [], rows: 0 }));
        room = CHARACTERS_TOGETHER;
      }
      part.lines.push(piece);
      part.rows += Math.max(1, Math.ceil(piece.length / USUAL_WIDTH));
      room -= piece.length;
    }
  }
  return parts;
}

/** A progress bar goes back to the start of its line and writes over it. */
function lastWritten(line: string): string {
  if (!line.includes("\r")) return line;
  const end = line.endsWith("\r") ? line.length - 1 : line.length;
  return line.slice(line.lastIndexOf("\r", end - 1) + 1, end);
}
