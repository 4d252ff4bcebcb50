import { createContext, useCallback, useContext, useSyncExternalStore } from "react";
import { useStore } from "zustand";
import type { CanvasObject } from "../model/objects";
import { createCanvasStore, type CanvasPlace, type CanvasState, type CanvasStore } from "./canvasState";
import { createObjectList, type ObjectList } from "./changes";
import { createObjectActions, type ObjectActions } from "./objectActions";
import { createStatusLine, type StatusLine } from "./statusLine";
import { createViewport, type Viewport } from "./viewport";

/** One open notebook. The same value for as long as it is open, so reading it never draws anything again. */
export interface Canvas extends ObjectActions, StatusLine {
  place: CanvasPlace;
  store: CanvasStore;
  /** Every change of the objects goes through here. */
  objects: ObjectList;
  viewport: Viewport;
}

export function createCanvas(place: CanvasPlace): Canvas {
  const store = createCanvasStore();
  const objects = createObjectList(store);
  const viewport = createViewport(store);
  return {
    place,
    store,
    objects,
    viewport,
    ...createObjectActions(store, objects, viewport),
    ...createStatusLine(store),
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
