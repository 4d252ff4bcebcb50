/*
 * Shows code for reading, with a column of line numbers and a footer that names the language and
 * the number of lines. Plain text comes first and gives way to coloured pieces once
 * `pythonColours` has loaded. Numbers and code are two columns in one scrolling box, so their line
 * height and vertical padding must stay equal or the numbers drift from their lines.
 */
import { memo, useMemo } from "react";
import { loadedModule } from "./loadedModule";
import type { ColouredCode } from "./pythonColours";

/** Code to read, with line numbers that stay in place when it scrolls sideways. */
export const CodeView = memo(function CodeView({ code, language }: { code: string; language: string }) {
  const coloured = usePythonColours(code);
  // Empty code counts as one line, and a final line break adds one: "a\n" gives 2.
  const lines = code.split("\n").length;
  return (
    <div className="overflow-hidden rounded-md bg-[#0d1117] font-mono text-secondary text-[#abb2bf]">
      <div className="flex max-h-72 overflow-auto leading-5">
        <pre
          aria-hidden
          className="sticky left-0 h-max border-r border-white/10 bg-[#0d1117] px-2 py-2 text-right text-white/35 select-none"
        >
          {Array.from({ length: lines }, (_, line) => line + 1).join("\n")}
        </pre>
        <pre className="px-3 py-2">
          {coloured?.map((piece, index) =>
            piece.look ? (
              <span key={index} className={piece.look}>
                {piece.text}
              </span>
            ) : (
              piece.text
            ),
          ) ?? code}
        </pre>
      </div>
      <div className="flex justify-between border-t border-white/10 px-2.5 py-1 text-[11px] text-white/50">
        <span>{language.toUpperCase()}</span>
        <span>{lines === 1 ? "1 line" : `${lines} lines`}</span>
      </div>
    </div>
  );
});

/** The grammar comes with the code editor's languages, and only once a cell is shown. */
export const pythonColours = loadedModule(() => import("./pythonColours"));

/**
 * Null until the grammar is there, which makes the caller fall back to plain code. The Python
 * grammar is used whatever the cell's language.
 */
function usePythonColours(code: string): ColouredCode[] | null {
  const loaded = pythonColours.use();
  // Parsing is repeated only when the code changes or the module arrives, not at every render.
  return useMemo(() => loaded?.colourPython(code) ?? null, [loaded, code]);
}
