import { useRef, type KeyboardEvent } from "react";
import type { FileTreeNode } from "../../../bridge/files";
import { parentIndex, rowStartingWith, type ExplorerRow } from "./rows";

const TYPING_PAUSE = 700;

interface TreeActions {
  /** Does nothing for a row that is not there. */
  focusRow(index: number): void;
  toggle(path: string, open: boolean): void;
  activate(node: FileTreeNode): void;
  /** What else can be done with the row, by its key, such as "F2" or "Control+x". */
  commands: Record<string, (node: FileTreeNode) => void>;
}

/** The keys of a tree: arrows walk through it, letters find a name. */
export function useTreeKeys(
  rows: ExplorerRow[],
  focusedIndex: number,
  { focusRow, toggle, activate, commands }: TreeActions,
): (event: KeyboardEvent, rowsInView: number) => void {
  const typed = useRef({ text: "", at: -Infinity });

  /** `at` is when the key was pressed, however late the page hears of it. */
  function find(letter: string, at: number): void {
    const text = at - typed.current.at < TYPING_PAUSE ? typed.current.text + letter : letter;
    typed.current = { text, at };
    focusRow(rowStartingWith(rows, focusedIndex, text));
  }

  return (event, rowsInView) => {
    const row = rows[focusedIndex];
    if (!row || event.altKey) return;
    const { node, isOpen } = row;
    const isClosed = node.type === "folder" && !isOpen;
    const last = rows.length - 1;
    const steps: Record<string, () => void> = {
      ArrowDown: () => focusRow(Math.min(last, focusedIndex + 1)),
      ArrowUp: () => focusRow(Math.max(0, focusedIndex - 1)),
      PageDown: () => focusRow(Math.min(last, focusedIndex + rowsInView)),
      PageUp: () => focusRow(Math.max(0, focusedIndex - rowsInView)),
      Home: () => focusRow(0),
      End: () => focusRow(last),
      ArrowRight: () => (isClosed ? toggle(node.path, true) : isOpen && focusRow(focusedIndex + 1)),
      ArrowLeft: () => (isOpen ? toggle(node.path, false) : focusRow(parentIndex(rows, focusedIndex))),
      Enter: () => activate(node),
      " ": () => activate(node),
    };
    const isCommand = event.ctrlKey || event.metaKey;
    const command = commands[isCommand ? `Control+${event.key.toLowerCase()}` : event.key];
    const step = isCommand ? undefined : steps[event.key];
    if (command) command(node);
    else if (step) step();
    else if (event.key.length === 1 && !isCommand) find(event.key, event.timeStamp);
    else return;
    // Another key ends the name that was being typed.
    if (command || step) typed.current.at = -Infinity;
    event.preventDefault();
  };
}
