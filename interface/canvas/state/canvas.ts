import { createContext, useCallback, useContext, useSyncExternalStore } from "react";
import { useStore } from "zustand";
import { messageOf } from "../../shared/bridge/bridge";
import { isStroke, type CanvasObject } from "../model/objects";
import { toPage } from "../model/pageForm";
import { isVisible } from "../model/visible";
import { createArranging, type Arranging } from "./arranging";
import { createCanvasStore, type CanvasPlace, type CanvasState, type CanvasStore } from "./canvasState";
import { followFile } from "./following";
import { createObjectList, type ObjectList } from "./objectList";
import { createInkIndex, type InkIndex } from "./inkIndex";
import { createObjectActions, type ObjectActions } from "./objectActions";
import { createSaving, type Saving } from "./saving";
import { createSections, type Sections } from "./sections";
import { createStatusLine, type StatusLine } from "./statusLine";
import { createViewport, type Viewport } from "./viewport";

/** One open notebook. The same value for as long as it is open, so reading it never draws anything again. */
export interface Canvas extends ObjectActions, Arranging, StatusLine {
  place: CanvasPlace;
  store: CanvasStore;
  /** Every change of the objects goes through here. */
  objects: ObjectList;
  sections: Sections;
  ink: InkIndex;
  viewport: Viewport;
  saving: Saving;
  /** The pointer that has a gesture on the page, if any does. */
  pointer: { id: number | null };
  /** Empties the selection and takes the lasso's outline away. */
  deselect(): void;
  open(): Promise<void>;
  /** Saves what is left and ends everything that goes on. */
  close(): void;
  /** The selected objects in page form and paint order. */
  selectedOnPage(): CanvasObject[];
  /** Every block that is painted, in page form and paint order. */
  blocksOnPage(): CanvasObject[];
}

export function createCanvas(place: CanvasPlace): Canvas {
  const store = createCanvasStore();
  const objects = createObjectList(store);
  const viewport = createViewport(store);
  const status = createStatusLine(store);
  const pointer = { id: null };
  const saving = createSaving({ place, store, objects, pointer });
  const sections = createSections({ store, objects, viewport, ...status });
  let stopFollowing: (() => void) | undefined;
  return {
    place,
    store,
    objects,
    sections,
    ink: createInkIndex(objects),
    viewport,
    saving,
    pointer,
    ...createObjectActions(store, objects, viewport, sections),
    ...createArranging({ store, objects, ...status }),
    ...status,
    deselect: () => store.setState({ selection: [], lasso: [] }),
    async open() {
      store.setState({ phase: "loading", problem: "" });
      if (!(await saving.load())) return;
      // Objects stand in their sections, so nothing is shown before these are known.
      try {
        await sections.load();
      } catch (error) {
        store.setState({ phase: "failed", problem: messageOf(error) });
        return;
      }
      // A page that is not divided has room to write on from the start.
      const [only, ...others] = store.getState().cells;
      if (only && others.length === 0) objects.setActiveCell(only.id);
      store.setState({ phase: "ready" });
      stopFollowing ??= followFile({ place, pointer, saving, sections });
    },
    close() {
      stopFollowing?.();
      // A notebook that is still being read must not begin to follow its file.
      stopFollowing = () => undefined;
      objects.finishStep();
      saving.close();
      status.close();
    },
    selectedOnPage() {
      const { selection, layout } = store.getState();
      const order = new Map(
        selection.length > 1 ? store.getState().objects.map(({ id }, at) => [id, at]) : [],
      );
      return selection
        .flatMap((id) => objects.byId.get(id) ?? [])
        .filter((object) => isVisible(object, layout))
        .sort((a, b) => (order.get(a.id) ?? 0) - (order.get(b.id) ?? 0))
        .map((object) => toPage(object, layout));
    },
    blocksOnPage() {
      const { objects: list, layout } = store.getState();
      return list
        .filter((object) => !isStroke(object) && isVisible(object, layout))
        .map((object) => toPage(object, layout));
    },
  };
}

export const CanvasContext = createContext<Canvas | null>(null);

/** The notebook that the component stands in. */
export function useCanvas(): Canvas {
  const canvas = useContext(CanvasContext);
  if (!canvas) throw new Error("There is no canvas around this component.");
  return canvas;
}

/** Follows a part of the canvas's state. Choose little: what changes often draws often. */
export function useCanvasState<Part>(choose: (state: CanvasState) => Part): Part {
  return useStore(useCanvas().store, choose);
}

/** Follows one object and no other. Undefined once it is gone. */
export function useObject(id: string): CanvasObject | undefined {
  const { objects } = useCanvas();
  const subscribe = useCallback((listener: () => void) => objects.subscribeTo(id, listener), [objects, id]);
  return useSyncExternalStore(subscribe, () => objects.byId.get(id));
}
