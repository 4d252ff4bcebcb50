/*
 * Builds the insert button and its menu, which shows one of two lists: the blocks or the shapes.
 * `showsShapes` chooses between them, and entries marked `stay` switch it without putting anything
 * on the page. The other entries hand the canvas to a function from `newBlocks`, which does the
 * inserting.
 */
import {
  ArrowLeft,
  ChartSpline,
  ChevronDown,
  Code,
  FileText,
  Globe,
  ImageIcon,
  Plus,
  Shapes,
  Sigma,
  SquarePlay,
  Table,
  Type,
} from "lucide-react";
import { useState } from "react";
import { Button } from "../../../shared/controls";
import { Menu, type MenuEntry } from "../../../shared/menus";
import { useCanvas, useCanvasState, type Canvas } from "../../state/canvas";
import { cellEditor } from "../code/CodeCellBlock";
import { shapeKinds, ShapeView, type ShapeKind } from "../shape/ShapeView";
import {
  addCode,
  addEquation,
  addImageFromFile,
  addLink,
  addMarkdown,
  addShape,
  addSvg,
  addTable,
  addText,
} from "./newBlocks";

/** The toolbar's "Insert" button with everything that can be put on a page. */
export function InsertMenu() {
  const canvas = useCanvas();
  // Read from the state so that the shape tiles follow the pen when its colour changes.
  const penColour = useCanvasState((state) => state.penColour);
  const [showsShapes, setShowsShapes] = useState(false);
  // Each list gets the callback that leads to the other one, so the builders need not know about
  // the state.
  const entries = showsShapes
    ? shapeEntries(canvas, penColour, () => setShowsShapes(false))
    : blockEntries(canvas, () => setShowsShapes(true));
  // Called when the menu's open state changes, so that it starts with the blocks even if the
  // shapes were showing last. Loading the editor again costs little: once the module is there,
  // `load` does not fetch it anew.
  const prepare = (): void => {
    setShowsShapes(false);
    // So that typing can begin as soon as a cell is chosen.
    void cellEditor.load();
  };
  return (
    <Menu entries={entries} onOpenChange={prepare}>
      <Button small look="quiet" icon={Plus} data-tip="Insert a block">
        <span className="@max-[53rem]:sr-only">Insert</span>
        <ChevronDown size={14} aria-hidden />
      </Button>
    </Menu>
  );
}

/**
 * "Shapes" is the one entry here that inserts nothing; it calls `showShapes` to swap the list.
 */
function blockEntries(canvas: Canvas, showShapes: () => void): MenuEntry[] {
  return [
    {
      label: "Markdown",
      about: "Rich notes with # headings, lists & $math$",
      icon: FileText,
      onSelect: () => addMarkdown(canvas),
    },
    { label: "Plain Text", about: "Simple text block", icon: Type, onSelect: () => addText(canvas) },
    { label: "Math", about: "A display equation", icon: Sigma, onSelect: () => addEquation(canvas) },
    {
      label: "Image",
      about: "A figure from a file",
      icon: ImageIcon,
      onSelect: () => void addImageFromFile(canvas),
    },
    {
      label: "SVG",
      about: "Paste SVG code — a diagram that stays sharp",
      icon: ChartSpline,
      onSelect: () => addSvg(canvas),
    },
    {
      label: "Shapes",
      about: "Arrow, line, box, ellipse",
      icon: Shapes,
      stay: true,
      onSelect: showShapes,
    },
    { label: "Code", about: "A runnable Python cell", icon: Code, onSelect: () => void addCode(canvas) },
    { label: "Table", about: "A formatted data table", icon: Table, onSelect: () => addTable(canvas) },
    {
      label: "YouTube link",
      about: "Thumbnail card, opens the video",
      icon: SquarePlay,
      // Both link entries use `addLink`; the second argument tells it which kind was chosen.
      onSelect: () => addLink(canvas, "youtube"),
    },
    {
      label: "Web link",
      about: "Preview card for any page",
      icon: Globe,
      onSelect: () => addLink(canvas, "web"),
    },
  ];
}

/** They take the place of the other blocks in the same menu, which a pen or a finger reaches more easily. */
function shapeEntries(canvas: Canvas, penColour: string, goBack: () => void): MenuEntry[] {
  // The first entry leads back to the blocks and the headings have no action; a new item in
  // `shapeKinds` appears here by itself.
  return [
    { label: "Insert", icon: ArrowLeft, stay: true, onSelect: goBack },
    { heading: "Shapes" },
    ...shapeKinds.map((kind) => ({
      label: kind.label,
      about: kind.hint,
      icon: tileOf(kind.id, penColour),
      // Passes on only the kind; `penColour` serves the tile in this list.
      onSelect: () => addShape(canvas, kind.id),
    })),
    { heading: "Drag the corner to reshape. Colour follows the pen." },
  ];
}

/** A shape as it would be drawn now. */
function tileOf(kind: ShapeKind, stroke: string): () => React.JSX.Element {
  // Returns a component and not an element, because `icon` takes the same sort of value as the
  // lucide icons. The id differs for each kind, so the previews in one list do not share one.
  return () => (
    <span aria-hidden className="w-12">
      <ShapeView id={`preview-${kind}`} kind={kind} stroke={stroke} strokeWidth={2} height={34} />
    </span>
  );
}
