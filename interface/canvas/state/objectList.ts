import { layoutCells, type NotebookCell, type NotebookLayout } from "../model/cells";
import { differenceOf, type Difference } from "../model/difference";
import type { CanvasObject } from "../model/objects";
import { listToPage, listToSections } from "../model/pageForm";
import { pageSize } from "../model/visible";
import type { CanvasStore } from "./canvasState";
import { recordInHistory, replaceCurrent, startHistory, type History } from "./history";

const TYPING_PAUSE = 700;

/** A list, or how to make it from the list as it is at that moment. */
export type ListChange = CanvasObject[] | ((objects: CanvasObject[]) => CanvasObject[]);

/**
 * The operations through which every change of a notebook's objects passes. Objects are never changed in
 * place, and untouched ones stay the same values: saving, drawing and undo go by identity.
 *
 * After waiting for anything, pass a function, so that what the user did meanwhile survives.
 */
export interface Changes {
  /** What the user did, as one step to undo. Takes a page-form list. */
  recordStep(change: ListChange): void;
  /** As `recordStep`, for a section-form list. */
  recordSectionStep(change: ListChange): void;
  /** What follows by itself, such as measured heights: becomes part of the present step. */
  replaceCurrentStep(change: ListChange): void;
  /** A change that goes on, such as typing or a sweep of the eraser: one step once it pauses. */
  recordSoon(change: ListChange, pause: number): void;
  /** Ends a change that goes on, as one step. */
  finishStep(): void;
  /** Merges into a block's content as one step. */
  patchContent(id: string, patch: Record<string, unknown>, endEditing?: boolean): void;
  /** Typing in a block: shown at once, one step after a pause. */
  editContent(id: string, patch: Record<string, unknown>): void;
  /** Opens or closes a block's editor; flips it without a value. Not a step. */
  toggleEditing(id: string, isEditing?: boolean): void;
  undo(): void;
  redo(): void;
}

/** The objects of one open notebook: reading them, changing them, and hearing what changed. */
export interface ObjectList extends Changes {
  /** By id, in section form. */
  byId: ReadonlyMap<string, CanvasObject>;
  /** The objects as they stand on the page. */
  onPage(): CanvasObject[];
  /** Puts a loaded notebook in place; the history starts anew. */
  start(objects: CanvasObject[]): void;
  /** Applies what came from elsewhere to the page and to every step of the history. */
  rewrite(change: (objects: CanvasObject[]) => CanvasObject[]): void;
  /** Takes the sections, and with them a change of the objects that belongs to it, as one step. */
  setCells(cells: NotebookCell[], change?: ListChange): void;
  setActiveCell(id: string | null): void;
  /** Hears of one object only. */
  subscribeTo(id: string, listener: () => void): () => void;
  subscribe(listener: (difference: Difference) => void): () => void;
}

export function createObjectList(store: CanvasStore): ObjectList {
  let history: History = startHistory([]);
  let pending: ReturnType<typeof setTimeout> | undefined;
  const byId = new Map<string, CanvasObject>();
  const objectListeners = new Map<string, Set<() => void>>();
  const listeners = new Set<(difference: Difference) => void>();

  const current = (): CanvasObject[] => store.getState().objects;
  const resolve = (change: ListChange): CanvasObject[] =>
    typeof change === "function" ? change(current()) : change;
  const resolvePage = (change: ListChange): CanvasObject[] => {
    const next = typeof change === "function" ? change(list.onPage()) : change;
    return listToSections(next, byId, store.getState().layout);
  };

  /** Where everything stands; what has not moved keeps its value. */
  function laidOut(cells: NotebookCell[], objects: CanvasObject[], active: string | null) {
    const old = store.getState();
    const next = layoutCells(cells, objects, active);
    const layout = old.layout && next && sameLayout(old.layout, next) ? old.layout : next;
    return { layout, page: pageSize(objects, layout) };
  }

  function show(objects: CanvasObject[]): void {
    const before = current();
    if (objects === before) return;
    const difference = differenceOf(before, objects);
    for (const { id } of difference.removed) byId.delete(id);
    for (const object of difference.added) byId.set(object.id, object);
    const { cells, activeCellId, selection } = store.getState();
    const gone = selection.some((id) => !byId.has(id));
    store.setState({
      objects,
      ...laidOut(cells, objects, activeCellId),
      ...(gone ? { selection: selection.filter((id) => byId.has(id)) } : {}),
    });
    for (const listener of listeners) listener(difference);
    if (objectListeners.size === 0) return;
    const touched = new Set([...difference.removed, ...difference.added].map((object) => object.id));
    for (const id of touched) for (const listener of objectListeners.get(id) ?? []) listener();
  }

  function setHistory(next: History): void {
    history = next;
    store.setState({ canUndo: history.index > 0, canRedo: history.index < history.steps.length - 1 });
  }

  function record(objects: CanvasObject[]): void {
    list.finishStep();
    show(objects);
    setHistory(recordInHistory(history, objects));
  }

  /** Undo and redo open no editor and close none. */
  function withPresentEditors(objects: CanvasObject[]): CanvasObject[] {
    const isOpen = ({ id }: CanvasObject): boolean => byId.get(id)?.isEditing === true;
    return objects.every((object) => Boolean(object.isEditing) === isOpen(object))
      ? objects
      : objects.map((object) =>
          Boolean(object.isEditing) === isOpen(object) ? object : { ...object, isEditing: isOpen(object) },
        );
  }

  function step(by: -1 | 1): void {
    list.finishStep();
    const index = history.index + by;
    const wanted = history.steps[index];
    if (!wanted) return;
    const objects = withPresentEditors(wanted);
    setHistory(replaceCurrent({ ...history, index }, objects));
    store.setState({ lasso: [] });
    show(objects);
  }

  function patched(id: string, patch: Record<string, unknown>, more?: Partial<CanvasObject>): CanvasObject[] {
    const old = byId.get(id);
    if (!old) return current();
    const changed = { ...old, ...more, content: { ...old.content, ...patch } };
    return current().with(current().indexOf(old), changed);
  }

  const list: ObjectList = {
    byId,
    onPage: () => listToPage(current(), store.getState().layout),
    start(objects) {
      clearTimeout(pending);
      pending = undefined;
      show(objects);
      setHistory(startHistory(objects));
    },
    rewrite(change) {
      list.finishStep();
      const before = current();
      const after = change(before);
      setHistory({
        ...history,
        steps: history.steps.map((step) => (step === before ? after : change(step))),
      });
      show(after);
    },
    setCells(cells, change) {
      const { activeCellId } = store.getState();
      const active = cells.some((cell) => cell.id === activeCellId) ? activeCellId : null;
      store.setState({ cells, activeCellId: active });
      if (change) record(resolve(change));
      store.setState(laidOut(cells, current(), active));
    },
    setActiveCell(activeCellId) {
      const { cells, objects } = store.getState();
      if (activeCellId === store.getState().activeCellId) return;
      store.setState({ activeCellId, ...laidOut(cells, objects, activeCellId) });
    },
    subscribeTo(id, listener) {
      const own = objectListeners.get(id) ?? new Set();
      objectListeners.set(id, own.add(listener));
      return () => {
        own.delete(listener);
        if (own.size === 0) objectListeners.delete(id);
      };
    },
    subscribe(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },

    recordStep: (change) => record(resolvePage(change)),
    recordSectionStep: (change) => record(resolve(change)),
    replaceCurrentStep(change) {
      const objects = resolve(change);
      show(objects);
      // While a change goes on, its own step will hold this.
      if (pending === undefined) setHistory(replaceCurrent(history, objects));
    },
    recordSoon(change, pause) {
      clearTimeout(pending);
      show(resolve(change));
      pending = setTimeout(() => list.finishStep(), pause);
    },
    finishStep() {
      if (pending === undefined) return;
      clearTimeout(pending);
      pending = undefined;
      setHistory(recordInHistory(history, current()));
    },
    patchContent(id, patch, endEditing = false) {
      if (byId.has(id)) record(patched(id, patch, endEditing ? { isEditing: false } : undefined));
    },
    editContent(id, patch) {
      if (byId.has(id)) list.recordSoon(patched(id, patch), TYPING_PAUSE);
    },
    toggleEditing(id, isEditing = !byId.get(id)?.isEditing) {
      if (byId.has(id)) list.replaceCurrentStep(patched(id, {}, { isEditing }));
    },
    undo: () => step(-1),
    redo: () => step(1),
  };
  return list;
}

function sameLayout(a: NotebookLayout, b: NotebookLayout): boolean {
  return (
    a.cells.length === b.cells.length &&
    a.orphaned.length === b.orphaned.length &&
    a.cells.every((cell, index) => {
      const other = b.cells[index];
      return (
        other !== undefined &&
        cell.id === other.id &&
        cell.top === other.top &&
        cell.height === other.height &&
        cell.title === other.title &&
        cell.level === other.level &&
        cell.collapsed === other.collapsed
      );
    })
  );
}
