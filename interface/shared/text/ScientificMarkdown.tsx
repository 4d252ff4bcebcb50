import { memo, useEffect, useMemo, useState, type MouseEvent } from "react";
import { classNames } from "../controls/classNames";
import { BlockView } from "./blocks/BlockView";
import { writtenPart } from "./blocks/writtenPart";
import { readBlocks, type Block, type Reading } from "./blocks/readBlocks";
import { AnswerEquationsContext } from "./equations/LabelledEquation";
import type { ProvenanceEntry } from "./equations/provenance";
import { PictureFolder } from "./inline/Picture";
import { openLink } from "./inline/links";

export interface ScientificMarkdownProps {
  content: string | undefined;
  /** Opens web and mail links. Without it they do nothing. */
  onOpenUrl?(url: string): void;
  className?: string;
  /** The folder that pictures without a whole path are in: a note's own, or the project's. */
  folder?: string;
  /** The user turn that this answer belongs to: its display equations then have labels and badges. */
  equationTurn?: number;
  equationProvenance?: Record<string, ProvenanceEntry>;
  /** The answer is still being written. */
  equationsPending?: boolean;
}

/**
 * Shows Markdown with mathematics as models write it. A text that grows costs what was added: finished
 * blocks keep their elements.
 */
export const ScientificMarkdown = memo(function ScientificMarkdown({
  content,
  onOpenUrl,
  className,
  folder = "",
  equationTurn,
  equationProvenance,
  equationsPending = false,
}: ScientificMarkdownProps) {
  const reading = useReading(content ?? "", equationsPending);
  const [firstCount] = useState(reading.groups.length);
  const drawn = useDrawnGroups(reading.groups.length);
  const equations = useMemo(
    () =>
      equationTurn === undefined
        ? null
        : {
            turn: equationTurn,
            provenance: equationProvenance,
            isPending: equationsPending && !equationProvenance,
          },
    [equationTurn, equationProvenance, equationsPending],
  );
  if (!content) return null;

  const follow = (event: MouseEvent): void => {
    const link = event.target instanceof Element ? event.target.closest("a[href]") : null;
    const address = link?.getAttribute("href");
    if (!address) return;
    event.preventDefault();
    openLink(address, onOpenUrl);
  };
  return (
    <AnswerEquationsContext value={equations}>
      <PictureFolder value={folder}>
        <div
          onClick={follow}
          className={classNames("leading-[1.6] break-words [&>:first-child>:first-child]:mt-0", className)}
        >
          {reading.groups.slice(0, drawn + 1).map((blocks, index) => (
            <BlockGroup key={index} blocks={blocks} isPast={index >= firstCount - 1 && index < drawn - 1} />
          ))}
        </div>
      </PictureFolder>
    </AnswerEquationsContext>
  );
});

function useReading(content: string, isGrowing: boolean): Reading {
  const [reading, setReading] = useState(() => readBlocks(isGrowing ? writtenPart(content, 0) : content));
  const text = isGrowing ? writtenPart(content, reading.settled.end) : content;
  if (reading.text === text) return reading;
  const next = readBlocks(text, reading);
  setReading(next);
  return next;
}

/**
 * How many groups have been drawn for sure. A text is drawn at once when it is first shown; what a growing
 * one gets at a time is drawn group by group, so that a burst does not hold the page.
 */
function useDrawnGroups(count: number): number {
  const [drawn, setDrawn] = useState(count);
  useEffect(() => {
    if (drawn === count) return;
    const frame = requestAnimationFrame(() => setDrawn(Math.min(drawn + 1, count)));
    return () => cancelAnimationFrame(frame);
  }, [drawn, count]);
  return drawn;
}

/**
 * Groups let the page pass over finished blocks many at a time. Past ones of a growing text are laid out
 * and painted again only when they are in sight; they keep the height that they had.
 */
const BlockGroup = memo(function BlockGroup({
  blocks,
  isPast,
}: {
  blocks: readonly Block[];
  isPast: boolean;
}) {
  return (
    <div
      className={classNames(
        "contain-content [contain-intrinsic-size:auto_600px]",
        isPast && "[content-visibility:auto]",
      )}
    >
      {blocks.map((block, index) => (
        <BlockView key={index} block={block} />
      ))}
    </div>
  );
});
