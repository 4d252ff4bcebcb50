import { useMemo } from "react";

const LINES_TOGETHER = 200;
const LINE_HEIGHT = 18;

/** What a program printed. Of long texts only the part in view is laid out. */
export function PrintedText({ text }: { text: string }) {
  const parts = useMemo(() => {
    const lines = text.replace(/\n$/, "").split("\n").map(lastWritten);
    return Array.from({ length: Math.ceil(lines.length / LINES_TOGETHER) }, (_, part) =>
      lines.slice(part * LINES_TOGETHER, (part + 1) * LINES_TOGETHER),
    );
  }, [text]);
  return parts.map((lines, index) => (
    <pre
      key={index}
      style={{ contentVisibility: "auto", containIntrinsicHeight: `auto ${lines.length * LINE_HEIGHT}px` }}
      className="font-mono text-secondary leading-[18px] break-words whitespace-pre-wrap select-text"
    >
      {lines.join("\n")}
    </pre>
  ));
}

/** A progress bar goes back to the start of its line and writes over it. */
function lastWritten(line: string): string {
  if (!line.includes("\r")) return line;
  const end = line.endsWith("\r") ? line.length - 1 : line.length;
  return line.slice(line.lastIndexOf("\r", end - 1) + 1, end);
}
