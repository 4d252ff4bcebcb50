/*
 * Shows LaTeX text as a column of pieces: Markdown, real tables, folded figures, and plain source
 * for what has no better form. splitLatexText does the sorting, and Piece picks a view for each
 * result. Table cells and captions go through Passage, which may lead back to LatexText, so the
 * rendering is recursive. It ends because a cell or caption is shorter than the table that holds
 * it.
 */
import { memo, useMemo } from "react";
import { invertLatexToMarkdown } from "../../../shared/latex";
import { MarkdownText } from "../text/MarkdownText";
import { splitLatexText, type LatexPiece } from "./passages";
import type { Tabular } from "./tabular";

/** LaTeX, as much of it as possible in readable form. */
export const LatexText = memo(function LatexText({ text }: { text: string }) {
  // Splitting converts the text several times over, so the result is kept until the text changes.
  const pieces = useMemo(() => splitLatexText(text), [text]);
  const [only] = pieces;
  // When nothing could be made readable, the whole text is shown as it was written, and not the
  // piece, whose ends may have been trimmed.
  if (pieces.length === 1 && only?.kind === "source") return <LatexSource text={text} />;
  return (
    <div className="flex flex-col gap-2">
      {pieces.map((piece, index) => (
        <Piece key={index} piece={piece} />
      ))}
    </div>
  );
});

function Piece({ piece }: { piece: LatexPiece }) {
  // Each kind of LatexPiece has its case and there is no default, so a new kind needs a view here
  // or it would show nothing.
  switch (piece.kind) {
    case "markdown":
      return <MarkdownText text={piece.text} />;
    case "table":
      return <LatexTable table={piece.table} />;
    case "source":
      return <LatexSource text={piece.text} />;
    case "figure":
      return (
        <details className="rounded-md border border-hairline bg-paper px-3 py-2 text-control">
          <summary>
            <b className="font-semibold">{piece.what}</b> — drawn in the PDF
            {piece.caption && `: ${piece.caption}`}. Show source
          </summary>
          <pre className="mt-2 overflow-x-auto font-mono text-secondary text-soft">{piece.source.trim()}</pre>
        </details>
      );
  }
}

function LatexSource({ text }: { text: string }) {
  return (
    <div className="flex flex-col items-start gap-1">
      <span className="rounded bg-ink/6 px-1.5 py-px text-[11px] text-faint">LaTeX · edit in the editor</span>
      <pre className="max-w-full font-mono text-secondary break-words whitespace-pre-wrap text-soft">
        {text}
      </pre>
    </div>
  );
}

/** A table's cells and caption are LaTeX themselves. */
function Passage({ text }: { text: string }) {
  const inverted = invertLatexToMarkdown(text);
  // A format left after the inversion means that Markdown cannot hold all of the text, so it is
  // split into pieces again; otherwise the converted text is shown directly.
  return inverted.format ? <LatexText text={text} /> : <MarkdownText text={inverted.text} />;
}

function LatexTable({ table }: { table: Tabular }) {
  // Without an end the slice runs to the last row. With three rows and headerRows 1, the head gets
  // row 0 and the body rows 1 and 2.
  const rows = (from: number, to?: number): Tabular["rows"] => table.rows.slice(from, to);
  return (
    <div className="overflow-x-auto">
      <table className="mx-auto border-collapse">
        {table.headerRows > 0 && (
          <thead className="border-y border-ink text-left font-semibold">
            <Rows rows={rows(0, table.headerRows)} Cell="th" />
          </thead>
        )}
        <tbody className="border-b border-ink">
          <Rows rows={rows(table.headerRows)} Cell="td" />
        </tbody>
      </table>
      {table.caption && (
        <div className="mt-1 text-center text-control text-soft">
          <Passage text={table.caption} />
        </div>
      )}
    </div>
  );
}

function Rows({ rows, Cell }: { rows: Tabular["rows"]; Cell: "th" | "td" }) {
  // A cell's index is not its column in the grid: after a cell with span 2, the next one has index
  // 1 but stands in the third column.
  return rows.map((row, index) => (
    <tr key={index}>
      {row.map((cell, column) => (
        <Cell key={column} colSpan={cell.span} className="px-2.5 py-1">
          <Passage text={cell.text} />
        </Cell>
      ))}
    </tr>
  ));
}
