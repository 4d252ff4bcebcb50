/**
 * The notebook that keys and the clipboard are meant for. Those in hidden tabs stay mounted; of two side by
 * side the one with the focus is meant.
 */
export function notebookInUse(): Element | null {
  const focused = document.activeElement?.closest("[data-notebook]");
  if (focused) return focused;
  return [...document.querySelectorAll("[data-notebook]")].find((frame) => frame.checkVisibility()) ?? null;
}
