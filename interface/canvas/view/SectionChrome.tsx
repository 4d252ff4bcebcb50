import { Plus } from "lucide-react";
import { useState } from "react";
import { Button, classNames, IconButton } from "../../shared/controls";
import { headerHeight, type LaidOutCell } from "../model/cells";
import { useCanvas, useCanvasState } from "../state/canvas";
import { SectionHeader } from "./SectionHeader";

const LARGEST_GAP = 14;

/** What is being dragged, and the section before which it would go; null means the end. */
interface Drag {
  id: string;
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

  const drop = (before: string | null): void => {
    if (drag) void sections.move(drag.id, before);
    setDrag(null);
  };
  const dropZone = (before: string | null) => ({
    onDragOver: (event: React.DragEvent) => {
      if (!drag) return;
      event.preventDefault();
      if (drag.before !== before) setDrag({ ...drag, before });
    },
    onDrop: (event: React.DragEvent) => {
      event.preventDefault();
      drop(before);
    },
  });

  return (
    <div className="pointer-events-none absolute inset-0">
      {layout.cells.map((cell, index) => {
        const next = layout.cells[index + 1]?.id ?? null;
        return (
          <section
            key={cell.id}
            aria-label={cell.title ?? `Cell ${cell.ordinal}`}
            className={classNames("absolute inset-x-0", drag?.id === cell.id && "opacity-45")}
            style={{ top: cell.top * zoom, height: cell.height * zoom }}
          >
            <Frame cell={cell} isActive={cell.id === activeId} zoom={zoom} />
            <div
              data-page-control
              className="pointer-events-auto sticky top-0 z-10"
              style={{ height: headerHeight * zoom }}
              {...dropZone(cell.id)}
            >
              <div style={{ zoom }}>
                <SectionHeader
                  cell={cell}
                  isFirst={index === 0}
                  isActive={cell.id === activeId}
                  isBusy={isBusy}
                  onDragStart={() => setDrag({ id: cell.id })}
                  onDragEnd={() => setDrag(null)}
                />
              </div>
            </div>
            <div
              data-page-control
              className={classNames(
                "group/gap absolute inset-x-0 z-20 flex h-[22px] items-center justify-center",
                drag && "pointer-events-auto",
              )}
              style={{ bottom: (gapOf(cell) / 2) * zoom - 11 }}
              {...dropZone(next)}
            >
              {drag && drag.before === next && (
                <span className="absolute inset-x-4 h-0.5 rounded-full bg-indigo-500" />
              )}
              {next !== null && (
                <IconButton
                  small
                  icon={Plus}
                  label="Insert a section here"
                  disabled={isBusy}
                  onClick={() => void sections.insert(cell.id)}
                  className="pointer-events-auto border border-hairline bg-page opacity-55 hover:opacity-100 focus-visible:opacity-100"
                />
              )}
            </div>
          </section>
        );
      })}
      <div
        data-page-control
        className="absolute inset-x-0 flex h-[34px] justify-center"
        style={{ top: layout.totalHeight * zoom + 6 }}
      >
        <Button
          small
          look="quiet"
          icon={Plus}
          disabled={isBusy}
          onClick={() => void sections.insert(layout.cells.at(-1)?.id ?? null)}
          className="pointer-events-auto"
        >
          New cell
        </Button>
      </div>
    </div>
  );
}

function gapOf({ height }: LaidOutCell): number {
  return Math.min(LARGEST_GAP, Math.max(0, height - headerHeight));
}

function Frame({ cell, isActive, zoom }: { cell: LaidOutCell; isActive: boolean; zoom: number }) {
  return (
    <div
      className={classNames(
        "absolute inset-x-0 top-0 rounded-md border",
        isActive ? "border-indigo-300" : "border-hairline",
      )}
      style={{ bottom: gapOf(cell) * zoom }}
    />
  );
}
