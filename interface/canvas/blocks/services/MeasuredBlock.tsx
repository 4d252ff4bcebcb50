import { useEffect, useRef, type ComponentType, type MouseEvent } from "react";
import type { BlockView, BlockViewProps } from "../../blockView";
import { useCanvas, type Canvas } from "../../state/canvas";
import { BlockBoundary } from "./BlockBoundary";
import { Measuring } from "./measuring";

/** One for each open notebook, from its first measured block to its last. */
const measurings = new WeakMap<Canvas, { measuring: Measuring; users: number }>();

function measure(canvas: Canvas, id: string, type: string, frame: HTMLElement): () => void {
  const entry = measurings.get(canvas) ?? { measuring: new Measuring(canvas), users: 0 };
  measurings.set(canvas, entry);
  entry.users += 1;
  const stop = entry.measuring.watch(id, type, frame);
  return () => {
    stop();
    entry.users -= 1;
    if (entry.users > 0) return;
    entry.measuring.close();
    measurings.delete(canvas);
  };
}

/** Controls that a finger can hit. */
const FOR_FINGERS =
  "pointer-coarse:[&_button]:min-h-10 pointer-coarse:[&_button]:min-w-10 pointer-coarse:[&_input]:h-10 pointer-coarse:[&_select]:h-10";

/** Lets a block's frame be measured, so that the blocks below make room for what it shows. */
export function measured<Content>(View: ComponentType<BlockViewProps<Content>>): BlockView {
  return function MeasuredBlock(props) {
    const canvas = useCanvas();
    const inside = useRef<HTMLDivElement>(null);
    const { id, type } = props.block;
    useEffect(() => {
      const frame = inside.current?.closest<HTMLElement>("[data-canvas-object]");
      return frame ? measure(canvas, id, type, frame) : undefined;
    }, [canvas, id, type]);
    return (
      <div ref={inside} onClick={keepFromLeaving} className={FOR_FINGERS}>
        <BlockBoundary content={props.block.content}>
          <View {...(props as unknown as BlockViewProps<Content>)} />
        </BlockBoundary>
      </div>
    );
  };
}

/** Links stand in blocks to be read: following one would take the whole workspace away. */
function keepFromLeaving(event: MouseEvent): void {
  if (event.target instanceof Element && event.target.closest("a")) event.preventDefault();
}
