import type { Canvas } from "../../state/canvas";

const heights = new WeakMap<HTMLElement, number>();

/**
 * For every new height of a block's frame: when a tall block shrinks, as when its editor closes, its end must
 * not leave the view at the top.
 */
export function keepInView(
  { objects, pointer, store, viewport }: Canvas,
  id: string,
  frame: HTMLElement,
): void {
  const height = frame.offsetHeight;
  // In a hidden tab nothing has a height.
  if (height === 0) return;
  const shrunk = (heights.get(frame) ?? height) - height;
  heights.set(frame, height);
  const view = viewport.scroller();
  if (shrunk <= 0 || !view || pointer.id !== null || objects.byId.get(id)?.isEditing) return;
  const lost = shrunk * store.getState().zoom;
  const { top, bottom } = frame.getBoundingClientRect();
  const edge = view.getBoundingClientRect().top;
  if (top < edge && bottom + lost > edge) view.scrollTop -= Math.min(lost, edge - top);
}
