import { InsertMenu } from "../blocks";
import { ExportActions } from "../export";
import { useCanvas, useCanvasState } from "../state/canvas";
import { Divider } from "./Divider";
import { SaveState } from "./SaveState";
import { Tools } from "./Tools";

/** The tools, and the document's own controls. It scrolls sideways when the window is narrow. */
export function TopBar() {
  return (
    <div className="@container shrink-0 border-b border-hairline">
      <div
        role="toolbar"
        aria-label="Notebook"
        className="flex h-11 touch-pan-x items-center gap-1 overflow-x-auto px-2 [scrollbar-width:none] pointer-coarse:h-13"
      >
        <Tools />
        <Divider />
        <InsertMenu />
        <div className="min-w-2 flex-1" />
        <ExportActions />
        <SaveState />
        <Title />
      </div>
    </div>
  );
}

function Title() {
  const { store } = useCanvas();
  const title = useCanvasState((state) => state.title);
  return (
    <input
      aria-label="Notebook Title"
      data-tip="Notebook Title"
      placeholder="Untitled notebook"
      value={title}
      onChange={(event) => store.setState({ title: event.target.value })}
      onKeyDown={(event) => {
        if (event.key === "Enter") event.currentTarget.blur();
      }}
      className="h-8 w-44 min-w-20 shrink rounded-md border border-transparent bg-transparent px-2 text-right font-medium text-ellipsis hover:border-edge focus:border-emerald-600 focus:bg-page focus:text-left focus:outline-none"
    />
  );
}
