import type { PDFPageProxy } from "pdfjs-dist";

/** One text run of a page. Positions are in page units from the page's top left corner. */
export interface TextItem {
  /** Without control characters, but for tabs and line feeds. */
  str: string;
  x0: number;
  x1: number;
  top: number;
  bottom: number;
  size: number;
  /** The run ends a line. */
  hasEOL: boolean;
}

export interface TextLine {
  /** From left to right. */
  items: TextItem[];
  top: number;
  bottom: number;
  x0: number;
  x1: number;
}

/** One run as the engine gives it. */
export interface TextRun {
  str?: string;
  transform?: number[];
  width?: number;
  height?: number;
  hasEOL?: boolean;
}

export interface PageRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

type Viewport = ReturnType<PDFPageProxy["getViewport"]>;
/** Turns a point of PDF space into page units; a number stands for the height of an upright page. */
type Mapping = number | ((x: number, y: number) => ArrayLike<number>);

export function mappingOf(viewport: Viewport): Mapping {
  return (x, y) => viewport.convertToViewportPoint(x, y) as number[];
}

const CONTROL = /[\u0000-\u0008\u000b-\u001f\u007f]/;
const CONTROLS = /[\u0000-\u0008\u000b-\u001f\u007f]/g;

/** Whether a text's offsets differ from those of its `TextItem`. */
export function hasControls(text: string): boolean {
  return CONTROL.test(text);
}

/** Every run with a text keeps its place: the elements of the text layer are found by it. */
export function textItemsFromContent(
  runs: readonly (TextRun | null | undefined)[],
  mapping: Mapping,
): TextItem[] {
  const pageUnits = typeof mapping === "number" ? (x: number, y: number) => [x, mapping - y] : mapping;
  const items: TextItem[] = [];
  for (const run of runs) {
    if (typeof run?.str !== "string") continue;
    const [, , c, d, e, f] = run.transform ?? [1, 0, 0, 1, 0, 0];
    const size = Math.hypot(c ?? 0, d ?? 0) || run.height || 10;
    const [x = 0, baseline = 0] = Array.from(pageUnits(e ?? 0, f ?? 0));
    items.push({
      str: run.str.replace(CONTROLS, ""),
      x0: x,
      x1: x + (run.width ?? 0),
      top: baseline - 0.85 * size,
      bottom: baseline + 0.2 * size,
      size,
      hasEOL: run.hasEOL === true,
    });
  }
  return items;
}

/** Runs that stand beside each other, from the top of the page to its end. */
export function groupTextLines(items: TextItem[]): TextLine[] {
  const middle = (box: { top: number; bottom: number }): number => (box.top + box.bottom) / 2;
  const lines: TextLine[] = [];
  const shown = items.filter((item) => item.str.trim() !== "");
  for (const item of shown.toSorted((a, b) => middle(a) - middle(b) || a.x0 - b.x0)) {
    const size = Math.max(item.size, 1);
    const line = lines.find(
      (candidate) =>
        Math.abs(middle(candidate) - middle(item)) < 0.45 * size &&
        Math.abs(candidate.bottom - candidate.top - (item.bottom - item.top)) < 0.8 * size,
    );
    if (line) {
      line.items.push(item);
      line.top = Math.min(line.top, item.top);
      line.bottom = Math.max(line.bottom, item.bottom);
      line.x0 = Math.min(line.x0, item.x0);
      line.x1 = Math.max(line.x1, item.x1);
    } else {
      const { top, bottom, x0, x1 } = item;
      lines.push({ items: [item], top, bottom, x0, x1 });
    }
  }
  for (const line of lines) line.items.sort((a, b) => a.x0 - b.x0);
  return lines.sort((a, b) => a.top - b.top);
}

export function pagePlainText(items: TextItem[]): string {
  return items
    .map((item) => item.str + (item.hasEOL ? "\n" : ""))
    .join("")
    .replace(/[ \t]+\n/g, "\n")
    .replace(/\n{3,}/g, "\n\n")
    .trim();
}

/** The text that a rectangle of the page touches, line by line. */
export function textInRect(lines: TextLine[], rect: PageRect): string {
  return lines
    .filter((line) => line.bottom >= rect.y && line.top <= rect.y + rect.height)
    .map((line) =>
      line.items
        .filter((item) => item.x1 >= rect.x && item.x0 <= rect.x + rect.width)
        .map((item) => item.str)
        .join(" ")
        .replace(/\s+/g, " ")
        .trim(),
    )
    .filter((text) => text !== "")
    .join("\n");
}
