/*
 * Draws one of four shapes as an SVG that fills the width of its container at a given height.
 * Coordinates are percentages, so a shape stretches with its block while the stroke keeps its
 * width. The list of kinds gives each one its texts and a size.
 */
import { memo } from "react";

export type ShapeKind = "arrow" | "line" | "rect" | "ellipse";

export type ShapeContent = { kind?: ShapeKind; stroke?: string; strokeWidth?: number; flipped?: boolean };

export const shapeKinds: readonly {
  id: ShapeKind;
  label: string;
  hint: string;
  width: number;
  height: number;
}[] = [
  { id: "arrow", label: "Arrow", hint: "Points from one block to another", width: 240, height: 96 },
  { id: "line", label: "Line", hint: "A rule or construction line", width: 240, height: 96 },
  { id: "rect", label: "Rectangle", hint: "Box a term or a result", width: 220, height: 150 },
  { id: "ellipse", label: "Ellipse", hint: "Circle a term or a result", width: 220, height: 150 },
];

/** A shape as wide as its place. `id` keeps the arrowheads of one page apart. */
export const ShapeView = memo(function ShapeView({
  id,
  kind,
  stroke,
  strokeWidth,
  flipped,
  height = 120,
}: {
  /**
   * Marker references are looked up in the whole page, so two arrows with the same id could end up
   * with one arrowhead and its colour.
   */
  id: string;
  kind: ShapeKind;
  stroke: string;
  strokeWidth: number;
  /**
   * Unset, the line rises from bottom left to top right; set, it falls from top left to bottom
   * right. The arrowhead is at the right end either way.
   */
  flipped?: boolean;
  height?: number;
}) {
  // Padding for what reaches past the line. The arrowhead is 4 stroke widths high, so at stroke 3
  // it extends 6 to each side and the padding is 9; a line of 3 gets 3.
  const space = kind === "arrow" ? 3 * strokeWidth : Math.max(2, strokeWidth);
  const pen = { stroke, strokeWidth, fill: "none" };
  return (
    <svg
      role="img"
      aria-label={kind}
      className="box-border block w-full overflow-visible"
      style={{ height, padding: space }}
    >
      {kind === "rect" && <rect width="100%" height="100%" rx={10} {...pen} />}
      {kind === "ellipse" && <ellipse cx="50%" cy="50%" rx="50%" ry="50%" {...pen} />}
      {kind === "arrow" && (
        <marker id={`arrowhead-${id}`} markerWidth={5} markerHeight={4} refX={4.5} refY={2} orient="auto">
          <path d="M0,0 L5,2 L0,4 Z" fill={stroke} />
        </marker>
      )}
      {(kind === "arrow" || kind === "line") && (
        <line
          x1="0"
          x2="100%"
          y1={flipped ? "0" : "100%"}
          y2={flipped ? "100%" : "0"}
          strokeLinecap="round"
          markerEnd={kind === "arrow" ? `url(#arrowhead-${id})` : undefined}
          {...pen}
        />
      )}
    </svg>
  );
});
