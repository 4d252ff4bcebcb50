import type { KeyboardEvent } from "react";
import type { Notebook } from "./notebook";

type Work = (notebook: Notebook, key: string, index: number) => void;

const up: Work = (notebook, _key, index) => notebook.goToIndex(index - 1);
const down: Work = (notebook, _key, index) => notebook.goToIndex(index + 1);

/** What single keys do while a cell has the keyboard and its text does not. */
const WORK: Record<string, Work> = {
  ArrowUp: up,
  k: up,
  ArrowDown: down,
  j: down,
  a: (notebook, _key, index) => notebook.insert("code", index, "frame"),
  b: (notebook, _key, index) => notebook.insert("code", index + 1, "frame"),
  dd: (notebook, key) => notebook.delete(key, "frame"),
  z: (notebook) => notebook.undoDelete("frame"),
  y: (notebook, key) => notebook.setType(key, "code", "frame"),
  m: (notebook, key) => notebook.setType(key, "markdown", "frame"),
  r: (notebook, key) => notebook.setType(key, "raw", "frame"),
};

/** Only a second "d" right after the first deletes. */
const SECOND_KEY = 800;
let lastD = { key: "", time: 0 };

/** A key pressed on a cell's frame. Its editor has keys of its own. */
export function onCellKey(event: KeyboardEvent, notebook: Notebook, key: string, index: number): void {
  const hasModifier = event.ctrlKey || event.metaKey || event.altKey;
  let work = hasModifier || event.shiftKey ? undefined : WORK[event.key];
  if (event.key === "Enter") {
    if (event.shiftKey) work = () => notebook.runFrom(key, "next");
    else if (event.ctrlKey || event.metaKey) work = () => notebook.runFrom(key, "stay");
    else if (event.altKey) work = () => notebook.runFrom(key, "insert");
    else work = () => notebook.edit(key);
  }
  if (event.key === "d" && !hasModifier && !event.repeat) {
    const isSecond = lastD.key === key && event.timeStamp - lastD.time < SECOND_KEY;
    lastD = { key: isSecond ? "" : key, time: event.timeStamp };
    if (isSecond) work = WORK.dd;
  }
  if (!work) return;
  event.preventDefault();
  work(notebook, key, index);
}
