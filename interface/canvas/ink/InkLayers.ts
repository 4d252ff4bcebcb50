import { strokeBounds, type Box } from "../model/bounds";
import { resolveObjectCell } from "../model/cells";
import type { Difference } from "../model/difference";
import { isStroke, type InkStroke } from "../model/objects";
import { StrokeIndex } from "../model/strokeIndex";
import type { Canvas } from "../state/canvas";
import { sectionOf } from "../state/inkIndex";
import { inkReach, type InkView } from "./drawStroke";
import { FrameBudget } from "./FrameBudget";
import { TileLayer } from "./TileLayer";

interface SectionInk {
  base: TileLayer;
  /** The selected strokes with their marks, above the others. */
  selected: { layer: TileLayer; strokes: StrokeIndex } | null;
}

/**
 * Shows a notebook's ink in bitmaps beside the components, one layer a section: a section that moves
 * takes its ink along without drawing it again, and a new stroke is added to what is there.
 */
export class InkLayers {
  private readonly sections = new Map<string, SectionInk>();
  private readonly removers: (() => void)[];
  private frame = 0;
  private readonly budget = new FrameBudget();
  /** Strokes that are lifted off the page while they are dragged. */
  private lifted: ReadonlySet<string> = new Set();
  private offset = { x: 0, y: 0 };
  /** The section whose layer already shows the stroke that is being stored. */
  private writtenIn: string | null = null;

  constructor(
    private readonly canvas: Canvas,
    private readonly root: HTMLElement,
  ) {
    const { store, objects } = canvas;
    this.removers = [
      objects.subscribe((difference) => this.onObjects(difference)),
      store.subscribe((state, before) => {
        const isMarked = state.selection !== before.selection;
        if (isMarked) this.markSelected();
        if (isMarked || state.zoom !== before.zoom || state.layout !== before.layout) this.schedule();
      }),
    ];
    this.markSelected();
    this.schedule();
  }

  /** The view was scrolled or has another size. */
  schedule = (): void => {
    this.frame ||= requestAnimationFrame(this.draw);
  };

  /** Paints a part of the stroke that is being written. The box is in the section's own units. */
  write(section: string, box: Box, draw: (context: CanvasRenderingContext2D, view: InkView) => void): void {
    this.budget.write();
    this.sectionInk(section).base.paint(box, draw);
  }

  /** Puts an element over the ink, until it is removed. */
  lay(element: HTMLElement): void {
    if (!element.isConnected) this.root.append(element);
  }

  /** Stores the stroke that was written, which is on the page already. */
  keep(section: string, store: () => void): void {
    this.writtenIn = section;
    store();
    this.writtenIn = null;
  }

  /** Takes a stroke back that was written and not kept. */
  forget(section: string, box: Box): void {
    this.sections.get(section)?.base.change(box);
    this.schedule();
  }

  /** Takes strokes off the page so that they can be dragged; without any they are put down. */
  lift(ids: ReadonlySet<string>): void {
    const changed = [...ids, ...this.lifted];
    this.lifted = ids;
    this.offset = { x: 0, y: 0 };
    this.markSelected();
    this.change(
      changed.flatMap((id) => {
        const object = this.canvas.objects.byId.get(id);
        return object && isStroke(object) ? [object] : [];
      }),
    );
    this.schedule();
  }

  /** Shows the lifted strokes beside where they were, in page units. */
  dragTo(x: number, y: number): void {
    this.offset = { x, y };
    this.schedule();
  }

  close(): void {
    cancelAnimationFrame(this.frame);
    for (const remove of this.removers) remove();
    for (const { base, selected } of this.sections.values()) {
      base.remove();
      selected?.layer.remove();
    }
    this.sections.clear();
  }

  private readonly draw = (now: number): void => {
    this.frame = 0;
    const view = this.canvas.viewport.visibleBox();
    // A notebook in a hidden tab keeps its ink for when it is shown again.
    if (view.width === 0) return;
    for (const [key, strokes] of this.canvas.ink) if (strokes.size > 0) this.sectionInk(key);
    let left = this.budget.forFrame(now);
    let isBusy = false;
    let isShown = true;
    for (const [key, ink] of this.sections) {
      this.place(key, ink, view);
      const own = { ...view, y: view.y - this.bodyTop(key) };
      for (const layer of [ink.selected?.layer, ink.base]) {
        if (layer?.isBusy && left > 0) left -= layer.work(left, own);
        isBusy ||= layer?.isBusy === true;
        isShown &&= layer?.isBusyIn(own) !== true;
      }
    }
    this.root.ariaBusy = String(!isShown);
    this.budget.endFrame(now, { isBusy, isShown });
    if (isBusy) this.schedule();
  };

  private place(key: string, { base, selected }: SectionInk, view: Box): void {
    const { layout, zoom } = this.canvas.store.getState();
    const ratio = window.devicePixelRatio || 1;
    const cell = layout ? resolveObjectCell(layout.cells, key).cell : null;
    const bodyTop = cell?.bodyTop ?? 0;
    const top = Math.round(bodyTop * zoom * ratio) / ratio;
    const isNear =
      !cell || (cell.top < view.y + 2 * view.height && cell.top + cell.height > view.y - view.height);
    for (const layer of [base, selected?.layer]) {
      if (!layer) continue;
      const { x, y } = layer === base ? { x: 0, y: 0 } : this.offset;
      layer.element.style.transform = `translate(${x * zoom}px, ${top + y * zoom}px)`;
      if (!isNear || cell?.collapsed) layer.clear();
      else layer.arrange({ zoom, ratio }, { ...view, x: view.x - x, y: view.y - bodyTop - y });
    }
  }

  private bodyTop(key: string): number {
    const { layout } = this.canvas.store.getState();
    return layout ? (resolveObjectCell(layout.cells, key).cell?.bodyTop ?? 0) : 0;
  }

  private sectionInk(key: string): SectionInk {
    const known = this.sections.get(key);
    if (known) return known;
    const base = new TileLayer({
      withHalo: false,
      near: (box, margin) => {
        const strokes = this.canvas.ink.get(key)?.near(box, margin) ?? [];
        return this.lifted.size === 0 ? strokes : strokes.filter((stroke) => !this.lifted.has(stroke.id));
      },
    });
    const made: SectionInk = { base, selected: null };
    this.sections.set(key, made);
    this.root.append(base.element);
    this.place(key, made, this.canvas.viewport.visibleBox());
    return made;
  }

  private onObjects({ removed, added }: Difference): void {
    const gone = removed.filter(isStroke);
    const come = added.filter(isStroke);
    if (gone.length === 0 && come.length === 0) return;
    if (gone.length === 0 && come.length === 1 && come[0]) this.append(come[0]);
    else this.change([...gone, ...come]);
    const { selection } = this.canvas.store.getState();
    if (selection.length > 0) this.markSelected();
    this.schedule();
  }

  private append(stroke: InkStroke): void {
    const section = sectionOf(stroke);
    const box = reachOf(stroke);
    if (!box || stroke.hidden) return;
    const isWritten = this.writtenIn === section;
    this.sections.get(section)?.base.append(stroke, box, isWritten);
    // It rose into the section above while it was written.
    if (this.writtenIn !== null && !isWritten) this.change([{ ...stroke, cellId: this.writtenIn }]);
  }

  private change(strokes: InkStroke[]): void {
    for (const stroke of strokes) {
      const box = reachOf(stroke);
      if (box) this.sections.get(sectionOf(stroke))?.base.change(box);
    }
  }

  private markSelected(): void {
    const { selection } = this.canvas.store.getState();
    for (const ink of this.sections.values()) {
      ink.selected?.layer.remove();
      ink.selected = null;
    }
    for (const id of this.lifted.size > 0 ? this.lifted : selection) {
      const object = this.canvas.objects.byId.get(id);
      if (!object || !isStroke(object) || object.hidden) continue;
      const ink = this.sectionInk(sectionOf(object));
      if (!ink.selected) {
        const strokes = new StrokeIndex();
        const layer = new TileLayer({ withHalo: true, near: (box, margin) => strokes.near(box, margin) });
        ink.selected = { layer, strokes };
        ink.base.element.after(layer.element);
      }
      ink.selected.strokes.add(object);
    }
  }
}

/** All that drawing a stroke can touch. */
function reachOf(stroke: InkStroke): Box | null {
  const ink = strokeBounds(stroke);
  const reach = (stroke.content.strokeWidth ?? 0) + inkReach;
  return (
    ink && {
      x: (stroke.x || 0) + ink.minX - reach,
      y: (stroke.y || 0) + ink.minY - reach,
      width: ink.maxX - ink.minX + 2 * reach,
      height: ink.maxY - ink.minY + 2 * reach,
    }
  );
}
