/*
 * Turns one block that has been read from a text into its element, chosen by the block's kind.
 * Text inside headings, lists, quotes, paragraphs and table cells goes through `renderInline`;
 * code and display equations have components of their own. Blocks and table rows are memoised by
 * identity, so a growing text redraws cheaply as long as its reader hands back the same objects
 * for what has not changed.
 */
import { memo } from "react";
import { isHiddenBlock } from "../../../../bridge/rules/hiddenText";
import { classNames } from "../../controls/classNames";
import { LabelledEquation } from "../equations/LabelledEquation";
import { renderInline } from "../inline/Inline";
import { HighlightedCode } from "./HighlightedCode";
import type { Block } from "./readBlocks";
import type { Alignment, Table } from "./table";

/**
 * Levels begin at 2 because a single `#` is read as level 2.
 */
const HEADINGS = {
  2: "mt-4 mb-1.5 text-[1.3em] font-semibold",
  3: "mt-3.5 mb-1 text-[1.15em] font-semibold",
  4: "mt-3 mb-1 text-[1.03em] font-semibold",
  5: "mt-2.5 mb-0.5 font-semibold text-soft",
};

/** One block of a text. */
export const BlockView = memo(function BlockView({ block }: { block: Block }) {
  switch (block.kind) {
    case "heading": {
      // The capital lets JSX take this as a variable, and `as const` keeps its type to tag names
      // such as "h2".
      const Heading = `h${block.level}` as const;
      return (
        <Heading dir="auto" className={HEADINGS[block.level]}>
          {renderInline(block.text)}
        </Heading>
      );
    }
    case "bullet":
      // The dot is drawn by hand. The indent is a number, so React makes it pixels: 48 becomes
      // 48px, on the right in right-to-left text.
      return (
        <li dir="auto" className="my-0.5 flex gap-2" style={{ marginInlineStart: block.indent }}>
          <span aria-hidden className="mt-[0.7em] size-1 shrink-0 rounded-full bg-soft" />
          <div className="min-w-0 flex-1">{renderInline(block.text)}</div>
        </li>
      );
    case "numbered":
      // The marker is shown as it was written, so a list that starts with "3." keeps its 3.
      return (
        <li dir="auto" className="my-0.5 flex gap-2" style={{ marginInlineStart: block.indent }}>
          <span className="shrink-0 text-faint tabular-nums">{block.marker}</span>
          <div className="min-w-0 flex-1">{renderInline(block.text)}</div>
        </li>
      );
    case "quote":
      // A no-break space gives an empty quoted line its height, so the border beside it does not
      // collapse.
      return (
        <blockquote dir="auto" className="border-s-2 border-edge py-0.5 ps-3 text-soft italic">
          {block.text === "" ? "\u00a0" : renderInline(block.text)}
        </blockquote>
      );
    case "rule":
      return <hr className="my-3 border-hairline" />;
    case "gap":
      return <div className="h-[0.6em]" />;
    case "table":
      return <TableView table={block.table} />;
    case "code":
      // A fence that has just been opened shows nothing until its first code arrives. An empty one
      // that is closed still gets its box.
      return isHiddenBlock(block.info) || (block.isOpen && block.code === "") ? null : (
        <HighlightedCode code={block.code} lang={block.info} isOpen={block.isOpen} />
      );
    case "equation":
      return <LabelledEquation source={block.source} number={block.number} />;
    case "paragraph":
      // `pre-wrap` keeps line breaks and runs of spaces that HTML would fold.
      return (
        <p dir="auto" className="whitespace-pre-wrap">
          {renderInline(block.text)}
        </p>
      );
  }
});

const ALIGNED: Record<NonNullable<Alignment> | "none", string> = {
  none: "text-start",
  left: "text-left",
  center: "text-center",
  right: "text-right",
};

/**
 * A row may have more cells than there are alignments. With two alignments, column 2 finds
 * undefined and falls back to "none", which follows the direction of the text.
 */
function cellLook(align: Alignment[], column: number): string {
  return classNames("px-3 py-1.5 align-top", ALIGNED[align[column] ?? "none"]);
}

function TableView({ table: { header, align, rows } }: { table: Table }) {
  return (
    <div className="my-2 overflow-x-auto rounded-lg border border-hairline">
      <table className="w-full border-collapse text-[0.94em]">
        <thead className="bg-desk/60">
          <tr>
            {header.map((cell, column) => (
              <th key={column} dir="auto" className={classNames(cellLook(align, column), "font-semibold")}>
                {renderInline(cell)}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row, index) => (
            <TableRow key={index} row={row} align={align} />
          ))}
        </tbody>
      </table>
    </div>
  );
}

/**
 * Skipped when both `row` and `align` are the same arrays as before, so a new last row need not
 * redraw the earlier ones.
 */
const TableRow = memo(function TableRow({ row, align }: { row: string[]; align: Alignment[] }) {
  return (
    <tr className="border-t border-hairline">
      {row.map((cell, column) => (
        <td key={column} dir="auto" className={cellLook(align, column)}>
          {renderInline(cell)}
        </td>
      ))}
    </tr>
  );
});
