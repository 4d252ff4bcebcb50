import type { CanvasObject } from "../model/objects";

/** The states of a notebook's list that undo and redo step through. */
export interface History {
  steps: CanvasObject[][];
  index: number;
}

const LONGEST = 200;

export function startHistory(objects: CanvasObject[]): History {
  return { steps: [objects], index: 0 };
}

/** What was undone is gone once something new is recorded. */
export function recordInHistory({ steps, index }: History, objects: CanvasObject[]): History {
  const next = [...steps.slice(0, index + 1), objects].slice(-LONGEST);
  return { steps: next, index: next.length - 1 };
}

export function replaceCurrent({ steps, index }: History, objects: CanvasObject[]): History {
  return { steps: steps.with(index, objects), index };
}
