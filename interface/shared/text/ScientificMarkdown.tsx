import { memo, useMemo, useState, type MouseEvent } from "react";
import { classNames } from "../controls/classNames";
import { BlockView } from "./blocks/BlockView";
import { readBlocks, type Block, type Reading } from "./blocks/readBlocks";
import { AnswerEquationsContext } from "./equations/LabelledEquation";
import type { ProvenanceEntry } from "./equations/provenance";
import { openLink } from "./inline/links";

export interface ScientificMarkdownProps {
  content: string | undefined;
  /** Opens web and mail links. Without it they do nothing. */
  onOpenUrl?(url: string): void;
  className?: string;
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
  equationTurn,
  equationProvenance,
  equationsPending = false,
}: ScientificMarkdownProps) {
  const reading = useReading(content ?? "");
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
      <div onClick={follow} className={classNames("leading-[1.6] break-words *:first:mt-0", className)}>
        {reading.groups.map((blocks, index) => (
          <BlockGroup key={index} blocks={blocks} />
        ))}
      </div>
    </AnswerEquationsContext>
  );
});

function useReading(text: string): Reading {
  const [reading, setReading] = useState(() => readBlocks(text));
  if (reading.text === text) return reading;
  const next = readBlocks(text, reading);
  setReading(next);
  return next;
}

/** Groups let the page pass over finished blocks many at a time. */
const BlockGroup = memo(function BlockGroup({ blocks }: { blocks: readonly Block[] }) {
  return blocks.map((block, index) => <BlockView key={index} block={block} />);
});
