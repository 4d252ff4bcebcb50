import type { Bounds, Box } from "../model/bounds";
import { pointsOf, type InkStroke } from "../model/objects";
import { drawHalo, drawStroke, inkReach, type InkView } from "./drawStroke";

/** The side of a tile in pixels of the page. Larger ones cost memory, smaller ones time. */
const SIDE = 512;

/** Above so many changed places the part around them all is drawn anew. */
const MANY = 24;
/** A part that costs more, in points, is drawn in halves, so that no frame waits for it. */
const LARGEST_REPAIR = 4000;
/** In pixels. */
const SMALLEST_REPAIR = 32;

/** How a layer's units become pixels. */
export interface TileScale {
  zoom: number;
  /** Device pixels of one pixel of the page. */
  ratio: number;
}

/** The side of a tile on the page, chosen so that tiles meet between device pixels. */
export function tileSide({ ratio }: TileScale): number {
  return Math.ceil(SIDE * ratio) / ratio;
}

/** One bitmap and the strokes that it still has to show. */
interface Sheet {
  canvas: HTMLCanvasElement;
  context: CanvasRenderingContext2D;
  waiting: InkStroke[];
  next: number;
}

export interface TileSource {
  near(box: Box, margin?: number): InkStroke[];
  /** The strokes are drawn with the mark of a selection. */
  withHalo: boolean;
}

/** A square of the ink. It shows what it has until a new drawing of it is complete. */
export class Tile {
  readonly element = document.createElement("div");
  private readonly box: Box;
  private readonly scale: number;
  private shown: Sheet;
  /** Takes the place of `shown` once it is complete. */
  private redrawn: Sheet | null = null;
  /** Where strokes have changed since. */
  private changed: Box[] = [];
  /** Strokes have changed while a drawing was not complete, so it has to begin again. */
  private isOutdated = false;

  constructor(
    private readonly source: TileSource,
    readonly column: number,
    readonly row: number,
    private readonly view: TileScale,
    strokes: InkStroke[],
  ) {
    const side = tileSide(view);
    this.scale = view.zoom * view.ratio;
    this.box = {
      x: (column * side) / view.zoom,
      y: (row * side) / view.zoom,
      width: side / view.zoom,
      height: side / view.zoom,
    };
    this.element.style.cssText = `position:absolute;left:${column * side}px;top:${row * side}px;width:${side}px;height:${side}px`;
    this.shown = this.newSheet(strokes);
    this.element.append(this.shown.canvas);
  }

  get isBusy(): boolean {
    return this.isDrawing || this.changed.length > 0;
  }

  private get isDrawing(): boolean {
    return this.redrawn !== null || this.shown.next < this.shown.waiting.length;
  }

  /** Draws some of what waits and answers how many points that took. */
  work(most: number): number {
    if (this.isOutdated) this.beginAgain();
    if (!this.isDrawing) {
      const area = this.changed.pop();
      return area ? this.repair(area) : 0;
    }
    const sheet = this.redrawn ?? this.shown;
    const spent = this.drawSome(sheet, most);
    if (this.redrawn && sheet.next >= sheet.waiting.length) {
      this.shown.canvas.replaceWith(sheet.canvas);
      release(this.shown);
      this.shown = sheet;
      this.redrawn = null;
    }
    return spent;
  }

  /** Draws something over the ink, such as a stroke that is being written. */
  paint(draw: (context: CanvasRenderingContext2D, view: InkView) => void): void {
    for (const sheet of [this.shown, this.redrawn]) if (sheet) draw(sheet.context, this.inkView());
  }

  /** Adds a stroke on top. `isDrawn` says that it was painted already. */
  append(stroke: InkStroke, isDrawn: boolean): void {
    for (const sheet of [this.shown, this.redrawn]) {
      if (sheet && (!isDrawn || sheet.next < sheet.waiting.length)) sheet.waiting.push(stroke);
    }
  }

  /** Strokes have changed in a part of the layer. */
  change(area: Box): void {
    if (this.isDrawing) this.isOutdated = true;
    else if (this.changed.length < MANY) this.changed.push(area);
    else this.changed = [around([...this.changed, area])];
  }

  private beginAgain(): void {
    if (this.redrawn) release(this.redrawn);
    this.redrawn = this.newSheet(this.source.near(this.box, inkReach));
    this.isOutdated = false;
    this.changed = [];
  }

  /** Draws a part of the tile anew, at once so that nothing flickers. */
  private repair(area: Box): number {
    const left = Math.max(this.box.x, area.x);
    const top = Math.max(this.box.y, area.y);
    const right = Math.min(this.box.x + this.box.width, area.x + area.width);
    const bottom = Math.min(this.box.y + this.box.height, area.y + area.height);
    if (left >= right || top >= bottom) return 0;
    const part = { x: left, y: top, width: right - left, height: bottom - top };
    const strokes = this.source.near(part, inkReach);
    const cost = this.costOf(strokes);
    if (cost > LARGEST_REPAIR && Math.max(part.width, part.height) * this.scale > SMALLEST_REPAIR) {
      // A stroke that is long by itself is in every half, so the whole tile costs less than its parts.
      if (strokes.some((stroke) => pointsOf(stroke).length > LARGEST_REPAIR)) this.beginAgain();
      else this.changed.push(...halvesOf(part));
      return 0;
    }
    const { context } = this.shown;
    context.save();
    context.setTransform(1, 0, 0, 1, 0, 0);
    const x = Math.floor((left - this.box.x) * this.scale);
    const y = Math.floor((top - this.box.y) * this.scale);
    const width = Math.ceil((right - this.box.x) * this.scale) - x;
    const height = Math.ceil((bottom - this.box.y) * this.scale) - y;
    context.beginPath();
    context.rect(x, y, width, height);
    context.clip();
    context.clearRect(x, y, width, height);
    this.mapUnits(context);
    this.draw(context, strokes);
    context.restore();
    return cost;
  }

  remove(): void {
    this.element.remove();
    release(this.shown);
    if (this.redrawn) release(this.redrawn);
  }

  private newSheet(strokes: InkStroke[]): Sheet {
    const canvas = document.createElement("canvas");
    canvas.width = canvas.height = Math.ceil(SIDE * this.view.ratio);
    canvas.style.cssText = "display:block;width:100%;height:100%";
    const context = canvas.getContext("2d");
    if (!context) throw new Error("This browser cannot draw the notebook's ink.");
    this.mapUnits(context);
    context.lineCap = "round";
    context.lineJoin = "round";
    return { canvas, context, waiting: strokes, next: 0 };
  }

  private mapUnits(context: CanvasRenderingContext2D): void {
    const side = Math.ceil(SIDE * this.view.ratio);
    context.setTransform(this.scale, 0, 0, this.scale, -this.column * side, -this.row * side);
  }

  private inkView(): InkView {
    const { x, y, width, height } = this.box;
    const area: Bounds = { minX: x, minY: y, maxX: x + width, maxY: y + height };
    return { scale: this.scale, area };
  }

  private drawSome(sheet: Sheet, most: number): number {
    const start = sheet.next;
    let spent = 0;
    while (sheet.next < sheet.waiting.length && spent < most) {
      spent += this.costOf(sheet.waiting.slice(sheet.next, sheet.next + 1));
      sheet.next += 1;
    }
    this.draw(sheet.context, sheet.waiting.slice(start, sheet.next));
    if (sheet.next >= sheet.waiting.length) {
      sheet.waiting = [];
      sheet.next = 0;
    }
    return spent;
  }

  /** In points. */
  private costOf(strokes: InkStroke[]): number {
    const points = strokes.reduce((sum, stroke) => sum + pointsOf(stroke).length, 0);
    // A mark is a stroke more.
    return this.source.withHalo ? 2 * points : points;
  }

  private draw(context: CanvasRenderingContext2D, strokes: InkStroke[]): void {
    const view = this.inkView();
    for (const stroke of strokes) {
      if (this.source.withHalo) drawHalo(context, stroke, view);
      drawStroke(context, stroke, view);
    }
  }
}

function halvesOf({ x, y, width, height }: Box): [Box, Box] {
  return width > height
    ? [
        { x, y, width: width / 2, height },
        { x: x + width / 2, y, width: width / 2, height },
      ]
    : [
        { x, y, width, height: height / 2 },
        { x, y: y + height / 2, width, height: height / 2 },
      ];
}

function around(boxes: Box[]): Box {
  const x = Math.min(...boxes.map((box) => box.x));
  const y = Math.min(...boxes.map((box) => box.y));
  const right = Math.max(...boxes.map((box) => box.x + box.width));
  const bottom = Math.max(...boxes.map((box) => box.y + box.height));
  return { x, y, width: right - x, height: bottom - y };
}

/** A bitmap's memory is given back at once and not when its element is collected. */
function release({ canvas }: Sheet): void {
  canvas.width = canvas.height = 0;
}
