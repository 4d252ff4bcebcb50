import { InsertMenu } from "../blocks";
import { ExportActions } from "../export";
import { useCanvas, useCanvasState } from "../state/canvas";
import { Divider } from "./Divider";
import { SaveState } from "./SaveState";
import { Tools } from "./Tools";

/** The tools, and the document's own controls, which stand below them when the pane is narrow. */
export function TopBar() {
  // With a coarse pointer the row already wraps below 77rem instead of 46rem, since its buttons
  // are larger.
  return (
    <div className="@container shrink-0 border-b border-hairline">
      <div
        role="toolbar"
        aria-label="Notebook"
        className="flex min-h-11 items-center gap-1 px-2 pointer-coarse:min-h-13 pointer-coarse:[&>button]:min-h-10 @max-4xl:gap-0 @max-[46rem]:flex-wrap @max-[46rem]:py-1 pointer-coarse:@max-[77rem]:flex-wrap pointer-coarse:@max-[77rem]:py-1"
      >
        <Tools />
        <Divider className="@max-[46rem]:m-0 @max-[46rem]:h-0 @max-[46rem]:basis-full pointer-coarse:@max-[77rem]:m-0 pointer-coarse:@max-[77rem]:h-0 pointer-coarse:@max-[77rem]:basis-full" />
        <InsertMenu />
        <div className="min-w-2 flex-1" />
        <ExportActions />
        <SaveState />
        <Title />
      </div>
    </div>
  );
}

/**
 * The store holds the text while it is typed, so there is no draft to confirm or to throw away.
 */
function Title() {
  const { store } = useCanvas();
  const title = useCanvasState((state) => state.title);
  return (
    <label className="flex min-w-20 items-center gap-1.5 pl-1">
      <span aria-hidden>📓</span>
      <input
        aria-label="Notebook Title"
        data-tip="Notebook Title"
        placeholder="Untitled notebook"
        value={title}
        onChange={(event) => store.setState({ title: event.target.value })}
        onKeyDown={(event) => {
          // Enter only leaves the field: the title is in the store by then.
          if (event.key === "Enter") event.currentTarget.blur();
        }}
        className="-ml-1 field-sizing-content h-7 max-w-80 min-w-16 shrink rounded-md border border-transparent bg-transparent px-1.5 font-medium text-ellipsis text-ink hover:border-edge focus:border-emerald-600 focus:bg-page focus:outline-none"
      />
    </label>
  );
}
