/*
 * Lays each section's frame, header and insert button over the page, from the computed layout
 * scaled by the zoom. The overlay lets the pointer through to the page, except at its controls
 * and, during a drag, in the gaps. A drag starts in a header, is tracked in state here, and ends
 * in a drop zone that asks for the move.
 */
import { Plus } from "lucide-react";
import { useState, type DragEvent, type ReactNode } from "react";
import { Button, classNames, IconButton } from "../../shared/controls";
import { headerHeight, isPlainPage, type LaidOutCell } from "../model/cells";
import { useCanvas, useCanvasState } from "../state/canvas";
import { SectionHeader } from "./SectionHeader";

const LARGEST_GAP = 14;
/**
 * In screen pixels, not scaled with the zoom, so the row can be taller than the gap it is centred
 * on.
 */
const GAP_ROW = 22;

/** What is being dragged, and the section before which it would go; null means the end. */
interface Drag {
  id: string;
  /**
   * Undefined until a drop zone has been reached. It must stay distinct from null, or the line at
   * the end would show as soon as a drag began.
   */
  before?: string | null;
}

/** The frames and headers of a notebook's sections, and the buttons that add more. */
export function SectionChrome() {
  const { sections } = useCanvas();
  const layout = useCanvasState((state) => state.layout);
  const activeId = useCanvasState((state) => state.activeCellId);
  const zoom = useCanvasState((state) => state.zoom);
  const isBusy = useCanvasState((state) => state.busyWith.has("sections"));
  const [drag, setDrag] = useState<Drag | null>(null);
  if (!layout) return null;
  const isPlain = isPlainPage(layout.cells);

  // A section's header and the gap above it stand for the same place, before that section, so
  // hovering over either one shows the line in that gap.
  const dropZone = (before: string | null) => ({
    onDragOver: (event: DragEvent) => {
      // Drags that did not start at a header here, such as a file, are left alone.
      if (!drag) return;
      // Without this the browser refuses the drop.
      event.preventDefault();
      // The event repeats while the pointer rests, so state is set only when the target changes.
      if (drag.before !== before) setDrag({ ...drag, before });
    },
    onDrop: (event: DragEvent) => {
      event.preventDefault();
      if (drag) void sections.move(drag.id, before);
      setDrag(null);
    },
  });

  return (
    <div className="pointer-events-none absolute inset-0">
      {layout.cells.map((cell, index) => {
        // Null after the last section, which as a drop target means the end.
        const next = layout.cells[index + 1]?.id ?? null;
        // A cell's height includes the gap below it. With a gap of 14 the insert row's bottom is
        // (14 - 22) / 2 = -4, so it reaches 4 pixels beyond the gap on both sides.
        const gap = gapBelow(cell) * zoom;
        return (
          <section
            key={cell.id}
            aria-label={cell.title ?? `Cell ${cell.ordinal}`}
            className={classNames("absolute inset-x-0", drag?.id === cell.id && "opacity-45")}
            style={{ top: cell.top * zoom, height: cell.height * zoom }}
          >
            {!isPlain && (
              <div
                className={classNames(
                  "absolute inset-x-0 top-0 rounded-md border",
                  cell.id === activeId ? "border-indigo-300" : "border-hairline",
                )}
                style={{ bottom: gap }}
              />
            )}
            <div
              data-page-control
              className={classNames("z-10", !isPlain && "pointer-events-auto sticky top-0")}
              style={{ height: headerHeight * zoom }}
              {...dropZone(cell.id)}
            >
              <InView>
                <div style={{ zoom }}>
                  <SectionHeader
                    cell={cell}
                    isFirst={index === 0}
                    isActive={cell.id === activeId}
                    isPlain={isPlain}
                    isBusy={isBusy}
                    onDragStart={() => setDrag({ id: cell.id })}
                    onDragEnd={() => setDrag(null)}
                  />
                </div>
              </InView>
            </div>
            <div
              data-page-control
              className={classNames("absolute inset-x-0 z-20", drag && "pointer-events-auto")}
              style={{ height: GAP_ROW, bottom: (gap - GAP_ROW) / 2 }}
              {...dropZone(next)}
            >
              {drag && drag.before === next && (
                <span className="absolute inset-x-4 top-1/2 h-0.5 rounded-full bg-indigo-500" />
              )}
              {next !== null && (
                <InView>
                  <IconButton
                    small
                    icon={Plus}
                    label="Insert a section here"
                    disabled={isBusy}
                    onClick={() => void sections.insert(cell.id)}
                    className="pointer-events-auto mx-auto flex! border border-hairline bg-page opacity-55 hover:opacity-100 focus-visible:opacity-100"
                  />
                </InView>
              )}
            </div>
          </section>
        );
      })}
      <div data-page-control className="absolute inset-x-0" style={{ top: layout.totalHeight * zoom + 6 }}>
        <InView>
          <Button
            small
            look="quiet"
            icon={Plus}
            disabled={isBusy}
            onClick={() => void sections.insert(layout.cells.at(-1)?.id ?? null)}
            className="pointer-events-auto mx-auto flex!"
          >
            New cell
          </Button>
        </InView>
      </div>
    </div>
  );
}

/** As wide as the view, and never scrolled out of it sideways. */
function InView({ children }: { children: ReactNode }) {
  // The width is measured against the page's scroller, which is the size container, and not
  // against the zoomed page, which may be far wider.
  return <div className="sticky left-0 w-[100cqw]">{children}</div>;
}

/**
 * A section 10 taller than its header gets a gap of 10, one 100 taller gets 14, and one no taller
 * than its header gets none.
 */
function gapBelow({ height }: LaidOutCell): number {
  return Math.min(LARGEST_GAP, Math.max(0, height - headerHeight));
}
