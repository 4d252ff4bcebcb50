/*
 * Puts the selected objects on the clipboard as JSON under a format of its own, with LaTeX beside
 * it as plain text for other programs, and turns that JSON back into objects on paste. A paste
 * reads the JSON, completes its entries, shifts them as a group to a free spot and appends them in
 * one recorded step before it selects them. The window listeners share one abort signal, so the
 * returned function removes them together.
 */
import { objectsBox } from "../../model/bounds";
import { completeObjects } from "../../model/completing";
import { copiesOf } from "../../model/copying";
import { isStroke, type CanvasObject } from "../../model/objects";
import type { Canvas } from "../../state/canvas";
import { blocksToLatex } from "../copy/blockToLatex";
import { isMeantForPage } from "./meantForPage";

const FORMAT = "application/x-quillmar-blocks";

/** Lets the selection be copied and cut, and pasted into this notebook or another. */
export function listenForBlocks(canvas: Canvas): () => void {
  const copy = (event: ClipboardEvent): void => {
    const selected = canvas.selectedOnPage();
    // Marked text goes before selected objects: the handler then leaves the event to the browser's
    // own copy.
    const hasText = document.getSelection()?.isCollapsed === false;
    if (selected.length === 0 || hasText || !event.clipboardData || !isMeantForPage(canvas, event)) return;
    event.preventDefault();
    event.clipboardData.setData(FORMAT, JSON.stringify(selected));
    event.clipboardData.setData("text/plain", blocksToLatex(selected));
    if (event.type === "cut") canvas.remove(selected.map((object) => object.id));
  };
  const paste = (event: ClipboardEvent): void => {
    const copied = readBlocks(event.clipboardData?.getData(FORMAT) ?? "");
    if (copied.length === 0 || !isMeantForPage(canvas, event)) return;
    event.preventDefault();
    insertCopies(canvas, copied);
  };

  const listeners = new AbortController();
  const { signal } = listeners;
  window.addEventListener("copy", copy, { signal });
  window.addEventListener("cut", copy, { signal });
  window.addEventListener("paste", paste, { signal });
  return () => listeners.abort();
}

/** Any page may have written what is on the clipboard. */
function readBlocks(text: string): CanvasObject[] {
  try {
    const read = JSON.parse(text) as (CanvasObject | null)[];
    // An empty clipboard entry fails in JSON.parse, and JSON that is no array has no filter
    // method. Both end in the catch, so the paste handler sees an empty list and lets the event
    // pass.
    return completeObjects(read.filter((entry) => typeof entry?.type === "string") as CanvasObject[]);
  } catch {
    return [];
  }
}

/** They keep their arrangement and go to a free place. */
function insertCopies(canvas: Canvas, originals: CanvasObject[]): void {
  const box = objectsBox(originals);
  if (!box) return;
  const spot = canvas.freeSpot(box.width, box.height);
  // One shift serves the whole group, which keeps the distances: a box at x 100 and a spot at x
  // 340.4 give dx 240.
  const [dx, dy] = [Math.round(spot.x - box.x), Math.round(spot.y - box.y)];
  const copies = copiesOf(originals, canvas.store.getState().objects, dx, dy);
  canvas.objects.recordStep((list) => [...list, ...copies]);
  canvas.goTo(spot);
  // Only the lasso drags several things, or ink.
  const tool = copies.length > 1 || copies.some(isStroke) ? "lasso" : "select";
  canvas.store.setState({ selection: copies.map((copy) => copy.id), tool, lasso: [] });
}
