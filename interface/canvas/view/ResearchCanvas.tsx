/*
 * Creates a canvas for a file, opens it, and gives it to everything below through a context.
 * OpenCanvas then follows the canvas's phase: a loading pane, a problem with a way to retry, or
 * the notebook with its bars. Each canvas is closed when its file path changes or the component
 * unmounts.
 */
import { NotebookPen } from "lucide-react";
import { useEffect, useState } from "react";
import { Button } from "../../shared/controls";
import { EmptyState, PaneLoading } from "../../shared/status";
import { useUnsavedWork } from "../../shared/unsaved";
import { BlockServices } from "../blocks";
import { CanvasContext, createCanvas, useCanvasState, type Canvas } from "../state/canvas";
import type { CanvasPlace } from "../state/canvasState";
import { Page } from "./Page";
import { SelectionToolbar } from "./SelectionToolbar";
import { StatusBar } from "./StatusBar";
import { TopBar } from "./TopBar";
import { useShortcuts } from "./useShortcuts";
import { ZoomControl } from "./ZoomControl";

/** One open notebook. It loads once; another file needs another canvas. */
export default function ResearchCanvas({ filePath, projectId, projectDir }: CanvasPlace) {
  const [canvas, setCanvas] = useState<Canvas | null>(null);
  useEffect(() => {
    // Created in the effect, not during render, so that each canvas has a matching close.
    const opened = createCanvas({ filePath });
    setCanvas(opened);
    void opened.open();
    return () => opened.close();
  }, [filePath]);
  // The project may become known later, which is no reason to read the notebook again.
  useEffect(() => {
    // Changes the place object itself, so no render follows from it. It also runs once the canvas
    // first exists, as createCanvas was given only the path.
    if (canvas) Object.assign(canvas.place, { projectId, projectDir });
  }, [canvas, projectId, projectDir]);
  if (!canvas) return <PaneLoading label="Loading canvas" />;
  return (
    <CanvasContext value={canvas}>
      <OpenCanvas canvas={canvas} />
    </CanvasContext>
  );
}

function OpenCanvas({ canvas }: { canvas: Canvas }) {
  const phase = useCanvasState((state) => state.phase);
  const problem = useCanvasState((state) => state.problem);
  // Called before the early returns, because hooks must run in the same order on every render.
  const frame = useShortcuts();
  // The flush below tries save at most twice; if the second attempt fails too, the rejection goes
  // on to the caller.
  const { isDirty, save } = canvas.saving;
  // After a failure everything is saved, which also brings back a file that is gone.
  useUnsavedWork({ isDirty, flush: () => save().catch(save) });

  if (phase === "loading") return <PaneLoading label="Loading canvas" />;
  // No editing component is mounted in this phase. Trying again reopens the same canvas.
  if (phase === "failed") {
    return (
      <EmptyState
        tone="problem"
        icon={NotebookPen}
        title="This notebook could not be opened, so nothing will be saved over it."
        actions={<Button onClick={() => void canvas.open()}>Try again</Button>}
      >
        {problem}
      </EmptyState>
    );
  }
  return (
    <div ref={frame} data-notebook className="relative flex h-full flex-col bg-paper select-none">
      <TopBar />
      <StatusBar />
      <div className="relative min-h-0 flex-1">
        <Page />
        <SelectionToolbar />
        <ZoomControl />
      </div>
      <BlockServices />
    </div>
  );
}
