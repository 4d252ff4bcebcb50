import type { CanvasObject } from "../../../bridge/notebooks";

export type { CanvasObject };

export type Point = [x: number, y: number];

/** What a stroke holds. `y` of its points counts from the stroke's own top. */
export type InkContent = {
  points: Point[];
  /** From 0 to 1, one a point. */
  pressures?: number[];
  color?: string;
  strokeWidth?: number;
};

export type InkStroke = CanvasObject<InkContent>;

export const defaultInkColour = "#1e293b";
export const defaultInkWidth = 3;
/** Strokes of this width let through what they mark. */
export const highlighterWidth = 18;

export function isStroke(object: CanvasObject): object is InkStroke {
  return object.type === "sketch";
}

/** A stroke's points; none for a stroke that arrived damaged. */
export function pointsOf(stroke: Pick<InkStroke, "content">): Point[] {
  return Array.isArray(stroke.content?.points) ? stroke.content.points : [];
}

/** Turns captured points, which count from the page's top, into a stroke's place and content. */
export function normalizeNewStroke(
  content: InkContent,
): { top: number; width: number; height: number; content: InkContent } | null {
  let top = Infinity;
  let bottom = -Infinity;
  let width = 0;
  for (const [x, y] of content.points) {
    if (!Number.isFinite(x) || !Number.isFinite(y)) continue;
    top = Math.min(top, y);
    bottom = Math.max(bottom, y);
    width = Math.max(width, x);
  }
  if (top === Infinity) return null;
  const points = content.points.map(([x, y]): Point => [x, hundredth(y - top)]);
  return { top, width, height: hundredth(bottom - top), content: { ...content, points } };
}

export function hundredth(value: number): number {
  return Math.round(value * 100) / 100;
}

export function thousandth(value: number): number {
  return Math.round(value * 1000) / 1000;
}

const DEFAULT_SIZES: Record<string, [width: number, height: number]> = {
  equation: [320, 90],
  code_cell: [420, 200],
  table: [460, 220],
  image: [360, 260],
  link: [380, 180],
};

/** The size of a new block that asks for none. */
export function defaultSize(type: string): { width: number; height: number } {
  const [width, height] = DEFAULT_SIZES[type] ?? [340, 120];
  return { width, height };
}

const OPEN_IN_EDITOR = new Set(["paragraph", "equation", "code_cell", "table", "link"]);

/** Whether a new block shows its editor first. */
export function opensInEditor(type: string, content: Record<string, unknown>): boolean {
  return OPEN_IN_EDITOR.has(type) || (type === "image" && typeof content.svg === "string");
}

/** `suffix` tells apart what is made in the same millisecond; without one it is random. */
export function newObjectId(suffix: string | number = Math.floor(Math.random() * 1000)): string {
  return `obj_${Date.now()}_${suffix}`;
}

export function nowInSeconds(): number {
  return Math.floor(Date.now() / 1000);
}
