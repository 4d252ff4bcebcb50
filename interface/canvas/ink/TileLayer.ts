import type { Box } from "../model/bounds";
import type { InkStroke } from "../model/objects";
import { inkReach, type InkView } from "./drawStroke";
import { Tile, tileSide, type TileScale, type TileSource } from "./Tile";

/** The tiles of one zoom. */
interface Generation {
  scale: TileScale;
  element: HTMLDivElement;
  tiles: Map<string, Tile>;
}

/**
 * The ink of one section as a grid of bitmaps. Only tiles near the view that hold ink exist. After a
 * change of the zoom the old ones stay, stretched, until the new ones are drawn.
 */
export class TileLayer {
  readonly element = document.createElement("div");
  private present: Generation | null = null;
  private former: Generation | null = null;

  constructor(private readonly source: TileSource) {
    this.element.style.cssText = "position:absolute;left:0;top:0";
  }

  get isBusy(): boolean {
    return this.present !== null && [...this.present.tiles.values()].some((tile) => tile.isBusy);
  }

  /** Whether the part in view is not drawn yet. */
  isBusyIn(view: Box): boolean {
    if (!this.present) return false;
    const { scale, tiles } = this.present;
    const inView = cellsOf(view, tileSide(scale) / scale.zoom);
    return [...tiles.values()].some((tile) => tile.isBusy && isWithin(tile, inView));
  }

  /** Makes the tiles for the part in view, given in page units of this layer, and lets far ones go. */
  arrange(scale: TileScale, view: Box): void {
    if (this.present?.scale.zoom !== scale.zoom || this.present.scale.ratio !== scale.ratio) {
      this.changeScale(scale);
    }
    if (!this.present) return;
    const { tiles, element } = this.present;
    const side = tileSide(scale) / scale.zoom;
    // Pages are scrolled up and down: there the next tiles are made ahead.
    const inView = cellsOf(view, side);
    const near = { ...inView, top: inView.top - 1, bottom: inView.bottom + 1 };
    const kept = { ...inView, top: inView.top - 2, bottom: inView.bottom + 2 };
    for (const [key, tile] of tiles) {
      if (isWithin(tile, kept)) continue;
      tile.remove();
      tiles.delete(key);
    }
    for (let row = near.top; row <= near.bottom; row += 1) {
      for (let column = Math.max(0, near.left); column <= near.right; column += 1) {
        const key = `${column},${row}`;
        if (tiles.has(key)) continue;
        const box = { x: column * side, y: row * side, width: side, height: side };
        const strokes = this.source.near(box, inkReach);
        if (strokes.length === 0) continue;
        const tile = new Tile(this.source, column, row, scale, strokes);
        tiles.set(key, tile);
        element.append(tile.element);
      }
    }
    this.finishScale();
  }

  /** Draws some of what waits, what is in view first. Answers how many points that took. */
  work(most: number, view: Box): number {
    if (!this.present) return 0;
    const side = tileSide(this.present.scale) / this.present.scale.zoom;
    const inView = cellsOf(view, side);
    const busy = [...this.present.tiles.values()].filter((tile) => tile.isBusy);
    busy.sort((a, b) => Number(isWithin(b, inView)) - Number(isWithin(a, inView)));
    let spent = 0;
    for (const tile of busy) {
      while (tile.isBusy && spent < most) spent += tile.work(most - spent);
      if (spent >= most) break;
    }
    this.finishScale();
    return spent;
  }

  /** Draws over the ink inside a small box, making tiles where there were none. */
  paint(box: Box, draw: (context: CanvasRenderingContext2D, view: InkView) => void): void {
    for (const { scale, tiles, element } of this.generations()) {
      const cells = cellsOf(box, tileSide(scale) / scale.zoom);
      for (let row = cells.top; row <= cells.bottom; row += 1) {
        for (let column = Math.max(0, cells.left); column <= cells.right; column += 1) {
          const key = `${column},${row}`;
          let tile = tiles.get(key);
          if (!tile) {
            tile = new Tile(this.source, column, row, scale, []);
            tiles.set(key, tile);
            element.append(tile.element);
          }
          tile.paint(draw);
        }
      }
    }
  }

  /** Adds a stroke on top. `isDrawn` says that it was painted while it was written. */
  append(stroke: InkStroke, box: Box, isDrawn: boolean): void {
    for (const tile of this.tilesAt(box)) tile.append(stroke, isDrawn);
  }

  /** Strokes have changed inside a box. */
  change(box: Box): void {
    for (const tile of this.tilesAt(box)) tile.change(box);
  }

  /** Gives back the memory of a layer that is out of view. */
  clear(): void {
    for (const generation of this.generations()) dispose(generation);
    this.former = null;
    this.present = null;
  }

  remove(): void {
    this.clear();
    this.element.remove();
  }

  private generations(): Generation[] {
    return [this.former, this.present].filter((generation) => generation !== null);
  }

  private tilesAt(box: Box): Tile[] {
    return this.generations().flatMap(({ scale, tiles }) => {
      const cells = cellsOf(box, tileSide(scale) / scale.zoom);
      return [...tiles.values()].filter((tile) => isWithin(tile, cells));
    });
  }

  private changeScale(scale: TileScale): void {
    // What was not finished yet was never seen.
    if (this.former && this.present) dispose(this.present);
    else this.former = this.present;
    const element = document.createElement("div");
    element.style.cssText = "position:absolute;left:0;top:0;transform-origin:0 0";
    this.present = { scale, element, tiles: new Map() };
    this.element.append(element);
    if (!this.former) return;
    element.style.visibility = "hidden";
    this.former.element.style.transform = `scale(${scale.zoom / this.former.scale.zoom})`;
  }

  private finishScale(): void {
    if (!this.former || !this.present || this.isBusy) return;
    dispose(this.former);
    this.former = null;
    this.present.element.style.visibility = "";
  }
}

function dispose({ tiles, element }: Generation): void {
  for (const tile of tiles.values()) tile.remove();
  element.remove();
}

interface Cells {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

function cellsOf({ x, y, width, height }: Box, side: number): Cells {
  return {
    left: Math.floor(x / side),
    top: Math.floor(y / side),
    right: Math.floor((x + width) / side),
    bottom: Math.floor((y + height) / side),
  };
}

function isWithin({ column, row }: Tile, { left, top, right, bottom }: Cells): boolean {
  return column >= left && column <= right && row >= top && row <= bottom;
}
