import { memo, use, useEffect, useMemo, useRef, useState, type MouseEvent } from "react";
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
  /** The folder that pictures without a whole path are in. Otherwise the one that `PictureFolder` names. */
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
  folder,
  equationTurn,
  equationProvenance,
  equationsPending = false,
}: ScientificMarkdownProps) {
  const paneFolder = use(PictureFolder);
  const reading = useReading(content ?? "", equationsPending);
  const drawn = useDrawnGroups(reading, equationsPending);
  const [firstDrawn] = useState(drawn);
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
      <PictureFolder value={folder ?? paneFolder}>
        <div
          onClick={follow}
          className={classNames("leading-[1.6] break-words [&>:first-child>:first-child]:mt-0", className)}
        >
          {reading.groups.slice(0, drawn).map((blocks, index) => (
            <BlockGroup
              key={index}
              blocks={blocks}
              isPast={index >= firstDrawn - 1 && index < drawn - AT_A_TIME}
              isFar={index >= DRAWN_AT_ONCE}
            />
          ))}
        </div>
      </PictureFolder>
    </AnswerEquationsContext>
  );
});

function useReading(content: string, isGrowing: boolean): Reading {
  const read = (earlier?: Reading): Reading =>
    readBlocks(isGrowing ? writtenPart(content, earlier?.settled.end ?? 0) : content, earlier);
  const [last, setLast] = useState(() => ({ content, isGrowing, reading: read() }));
  if (last.content === content && last.isGrowing === isGrowing) return last.reading;
  const reading = read(last.reading);
  setLast({ content, isGrowing, reading });
  return reading;
}

/** How many groups a growing text may get at a time. The first one waits for its fonts, so it comes alone. */
const AT_A_TIME = 3;
const AT_FIRST = 1;

/**
 * How many groups are drawn. A finished text is drawn at once when it is first shown; a burst of new text is
 * drawn over several frames, so that it does not hold the page.
 */
function useDrawnGroups(reading: Reading, isGrowing: boolean): number {
  const [state, setState] = useState(() =>
    withMore({ reading, drawn: 0 }, isGrowing ? AT_FIRST : reading.groups.length),
  );
  const { drawn } = state;
  const isBehind = drawn < state.reading.groups.length;
  // What comes while older text still waits for its frame waits too.
  if (state.reading !== reading) setState(withMore({ reading, drawn }, isBehind ? 0 : AT_A_TIME));
  useEffect(() => {
    if (!isBehind) return;
    let frame = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const drawOn = (): void => {
      frame = requestAnimationFrame(() => {
        // After the frame, so that making elements and laying them out are two tasks.
        timer = setTimeout(() => {
          setState((last) => withMore(last, AT_A_TIME));
          drawOn();
        });
      });
    };
    drawOn();
    return () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
    };
  }, [isBehind]);
  return drawn;
}

interface Drawn {
  reading: Reading;
  drawn: number;
}

function withMore({ reading, drawn }: Drawn, more: number): Drawn {
  return { reading, drawn: Math.min(drawn + more, reading.groups.length) };
}

/** About 150 kB of text. What a longer one has after that is drawn when the user comes to it. */
const DRAWN_AT_ONCE = 200;

/**
 * Groups let the page pass over finished blocks many at a time. Past ones of a growing text are laid out
 * and painted again only when they are in sight; they keep the height that they had.
 */
const BlockGroup = memo(function BlockGroup({
  blocks,
  isPast,
  isFar,
}: {
  blocks: readonly Block[];
  isPast: boolean;
  isFar: boolean;
}) {
  const place = useRef<HTMLDivElement>(null);
  const [isDrawn, setIsDrawn] = useState(!isFar);
  useEffect(() => {
    if (isDrawn || !place.current) return;
    const observer = new IntersectionObserver((entries) => {
      if (entries.some((entry) => entry.isIntersecting)) setIsDrawn(true);
    });
    observer.observe(place.current);
    return () => observer.disconnect();
  }, [isDrawn]);
  return (
    <div
      ref={place}
      className={classNames(
        "contain-content [contain-intrinsic-size:auto_300px]",
        isPast && "[content-visibility:auto]",
        !isDrawn && "h-[300px]",
      )}
    >
      {isDrawn && blocks.map((block, index) => <BlockView key={index} block={block} />)}
    </div>
  );
});
