/*
 * Fills the toolbar with the drawing tools and their settings. The buttons write a choice to the
 * canvas store and read it back through selectors, so what looks pressed follows the store,
 * whoever changes it. The row of sizes depends on the chosen tool: pen and eraser have one each,
 * the others none. Undo and redo go to the canvas objects, while flags in the store disable them.
 */
import {
  Eraser,
  Hand,
  Lasso,
  MousePointer2,
  PenLine,
  Pointer,
  Redo2,
  Undo2,
  type LucideIcon,
} from "lucide-react";
import { Button, classNames, IconButton } from "../../shared/controls";
import { highlighterWidth } from "../model/objects";
import { useCanvas, useCanvasState } from "../state/canvas";
import type { Tool } from "../state/canvasState";
import { Divider } from "./Divider";
import { PenBar } from "./PenBar";
import { SizeButtons } from "./SizeButtons";

/**
 * Both texts name the present mode first and then what a tap changes, so they are picked by the
 * current value and not by the coming one.
 */
const FINGER_DRAWS = "Finger draws. Tap to switch back to finger-scrolls (recommended with a stylus).";
const FINGER_SCROLLS = "Finger scrolls, stylus draws. Tap to let your finger draw too.";

/**
 * The highlighter is a pen width here, not a tool: choosing it sets `penWidth` to the model's
 * value. Dots are held between 3 and 14 pixels: width 2 would give 2.8 and becomes 3, while 8
 * gives 11.2.
 */
const PEN_WIDTHS = [
  { label: "Fine", size: 2 },
  { label: "Medium", size: 4 },
  { label: "Thick", size: 8 },
  { label: "Highlighter", size: highlighterWidth },
];
/**
 * Dots are held between 5 and 15 pixels: 12 would give about 4.3 and becomes 5, 24 gives about
 * 8.6, and 48 would give about 17 and becomes 15.
 */
const ERASER_SIZES = [
  { label: "Small", size: 12 },
  { label: "Medium", size: 24 },
  { label: "Large", size: 48 },
];

/**
 * Gives a fragment without an element around it, because the toolbar's wrapping and its `>button`
 * height rule reach direct children only.
 */
export function Tools() {
  const { store, objects } = useCanvas();
  const tool = useCanvasState((state) => state.tool);
  const fingerDraws = useCanvasState((state) => state.fingerDraws);
  const penColour = useCanvasState((state) => state.penColour);
  const penWidth = useCanvasState((state) => state.penWidth);
  const eraserSize = useCanvasState((state) => state.eraserSize);
  const canUndo = useCanvasState((state) => state.canUndo);
  const canRedo = useCanvasState((state) => state.canRedo);
  return (
    <>
      <ToolButton tool="select" icon={MousePointer2} label="Select & Move Objects" />
      <ToolButton tool="pen" icon={PenLine} label="Stylus Pen Drawing" />
      <Button
        small
        look="quiet"
        icon={fingerDraws ? Pointer : Hand}
        aria-pressed={fingerDraws}
        data-tip={fingerDraws ? FINGER_DRAWS : FINGER_SCROLLS}
        onClick={() => store.setState({ fingerDraws: !fingerDraws })}
        className="h-8 aria-pressed:bg-amber-100 aria-pressed:text-amber-900 pointer-coarse:h-10 pointer-coarse:min-w-10"
      >
        {/* Without a touch screen the icon is enough. */}
        <span className="sr-only @5xl:any-pointer-coarse:not-sr-only">
          {fingerDraws ? "Finger draws" : "Finger scrolls"}
        </span>
      </Button>
      <ToolButton
        tool="lasso"
        icon={Lasso}
        label="Lasso: circle handwriting, equations or drawings to select & transform them"
      />
      <ToolButton tool="eraser" icon={Eraser} label="Eraser Tool" />
      <Divider />
      <PenBar />
      {tool === "pen" && (
        <SizeButtons
          sizes={PEN_WIDTHS}
          value={penWidth}
          name={({ label, size }) => `${label} (${size}px)`}
          dot={(size) => Math.min(14, Math.max(3, size * 1.4))}
          colour={penColour}
          onChange={(size) => store.setState({ penWidth: size })}
        />
      )}
      {tool === "eraser" && (
        <SizeButtons
          sizes={ERASER_SIZES}
          value={eraserSize}
          name={({ label, size }) => `Eraser ${label} (${size}px)`}
          dot={(size) => Math.min(15, Math.max(5, size / 2.8))}
          colour="var(--color-rose-400)"
          onChange={(size) => store.setState({ eraserSize: size })}
        />
      )}
      <Divider />
      <IconButton icon={Undo2} label="Undo (Ctrl+Z)" disabled={!canUndo} onClick={objects.undo} />
      <IconButton icon={Redo2} label="Redo (Ctrl+Y)" disabled={!canRedo} onClick={objects.redo} />
    </>
  );
}

function ToolButton({ tool, icon, label }: { tool: Tool; icon: LucideIcon; label: string }) {
  const canvas = useCanvas();
  const isChosen = useCanvasState((state) => state.tool === tool);
  return (
    <IconButton
      icon={icon}
      label={label}
      pressed={isChosen}
      onClick={() => {
        canvas.store.setState({ tool });
        // What draws works on the page; the others on what is selected.
        if (tool === "pen" || tool === "eraser") canvas.deselect();
      }}
      className={classNames(tool === "eraser" && "aria-pressed:bg-rose-100! aria-pressed:text-rose-900!")}
    />
  );
}
