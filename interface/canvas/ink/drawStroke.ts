import type { Bounds } from "../model/bounds";
import {
  defaultInkColour,
  defaultInkWidth,
  highlighterWidth,
  pointsOf,
  type InkStroke,
  type Point,
} from "../model/objects";
import { splitPressureRuns } from "../model/pressure";
import { bulge, curveTo } from "./curve";

const HALO_COLOUR = "rgb(99 102 241 / 0.35)";
const HALO_EXTRA = 8;
const HIGHLIGHTER_ALPHA = 0.35;
/** The widest that pressure and a halo make a stroke, beyond its own width. */
export const inkReach = 24;

/** Points that lie closer together than this many pixels look the same as one. */
const FINEST = 1;
/** Points farther apart than this many pixels are joined by a curve: a quick hand leaves few of them. */
export const coarsePart = 4;
/** In page units. The curve of a longer part would leave the box that is kept for it. */
const LONGEST_CURVE = 110;

export interface InkView {
  /** Pixels of the surface for one page unit. */
  scale: number;
  /** What of the surface is to be drawn, in the units of the stroke's section; everything without it. */
  area?: Bounds;
}

/** Draws a stroke where it stands. The context already maps page units to its pixels. */
export function drawStroke(
  context: CanvasRenderingContext2D,
  stroke: Pick<InkStroke, "x" | "y" | "content">,
  view: InkView,
): void {
  const points = pointsOf(stroke);
  const width = stroke.content.strokeWidth ?? defaultInkWidth;
  context.strokeStyle = stroke.content.color || defaultInkColour;
  if (width === highlighterWidth) {
    // In one piece and of one width: where parts overlap it would be darker.
    context.globalAlpha = HIGHLIGHTER_ALPHA;
    context.lineWidth = width;
    drawLine(context, points, 0, points.length - 1, stroke, view);
    context.globalAlpha = 1;
    return;
  }
  for (const run of splitPressureRuns(points.length, stroke.content.pressures, width)) {
    context.lineWidth = run.width;
    drawLine(context, points, run.from, run.to, stroke, view);
  }
}

/** The mark of a selected stroke, drawn below it. */
export function drawHalo(context: CanvasRenderingContext2D, stroke: InkStroke, view: InkView): void {
  const points = pointsOf(stroke);
  context.strokeStyle = HALO_COLOUR;
  context.lineWidth = (stroke.content.strokeWidth ?? defaultInkWidth) + HALO_EXTRA;
  drawLine(context, points, 0, points.length - 1, stroke, view);
}

/**
 * Draws from one point to another, both included. Parts outside the area cost next to nothing. The points
 * around them decide how the line bends, so a stroke looks the same in one piece and in several.
 */
export function drawLine(
  context: CanvasRenderingContext2D,
  points: readonly Point[],
  from: number,
  to: number,
  origin: { x: number; y: number },
  { scale, area }: InkView,
): void {
  const first = points[from];
  if (!first) return;
  const left = origin.x || 0;
  const top = origin.y || 0;
  const reach = context.lineWidth;
  const nearest = (FINEST / scale) ** 2;
  const coarse = (coarsePart / scale) ** 2;
  let x = left + first[0];
  let y = top + first[1];
  let last = from;
  let isDown = false;
  context.beginPath();
  for (let index = Math.min(from + 1, to); index <= to; index += 1) {
    const point = points[index];
    if (!point) break;
    const nextX = left + point[0];
    const nextY = top + point[1];
    const distance = (nextX - x) ** 2 + (nextY - y) ** 2;
    if (index < to && distance < nearest) continue;
    const isCurve = distance > coarse && distance < LONGEST_CURVE ** 2;
    const around = isCurve ? reach + bulge * Math.sqrt(distance) : reach;
    const isOutside =
      area !== undefined &&
      (Math.max(x, nextX) + around < area.minX ||
        Math.min(x, nextX) - around > area.maxX ||
        Math.max(y, nextY) + around < area.minY ||
        Math.min(y, nextY) - around > area.maxY);
    if (isOutside) isDown = false;
    else {
      if (!isDown) context.moveTo(x, y);
      if (isCurve) curveTo(context, points, last, index, [left, top]);
      else context.lineTo(nextX, nextY);
      isDown = true;
    }
    x = nextX;
    y = nextY;
    last = index;
  }
  context.stroke();
}
