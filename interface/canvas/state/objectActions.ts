import { headerHeight } from "../model/cells";
import { findFreeSpot, type FreeSpot } from "../model/freeSpot";
import {
  defaultSize,
  newObjectId,
  normalizeNewStroke,
  nowInSeconds,
  opensInEditor,
  type CanvasObject,
  type InkContent,
} from "../model/objects";
import { intoSection } from "../model/pageForm";
import type { CanvasStore } from "./canvasState";
import type { ObjectList } from "./objectList";
import type { Sections } from "./sections";
import type { Viewport } from "./viewport";

/** What the selection's toolbar covers of the view, in pixels. */
const TOOLBAR_HEIGHT = 80;
/** With the buttons of a block that stands below it. */
const HEADROOM = TOOLBAR_HEIGHT + 32;

/** What a user does to whole objects. Each is one step to undo. */
export interface ObjectActions {
  /**
   * Adds a block to a free place in view, selects it and answers it. A "sketch" stands where its points
   * are, and leaves the selection and the tool alone.
   */
  createBlock(
    type: string,
    content?: Record<string, unknown>,
    size?: { width?: number; height?: number },
  ): CanvasObject;
  /** Makes sure of a place for a new block of this size, in page form. */
  freeSpot(width: number, height: number): FreeSpot;
  /** Scrolls to what was put there, when that is out of view. */
  goTo(spot: FreeSpot): void;
  select(ids: readonly string[]): void;
  remove(ids: readonly string[]): void;
  bringToFront(ids: readonly string[]): void;
  sendToBack(ids: readonly string[]): void;
  toggleLock(ids: readonly string[]): void;
  acceptCandidate(id: string): void;
}

export function createObjectActions(
  store: CanvasStore,
  objects: ObjectList,
  viewport: Viewport,
  sections: Pick<Sections, "openAt">,
): ObjectActions {
  const change = (ids: readonly string[], edit: (object: CanvasObject) => CanvasObject): void => {
    const chosen = new Set(ids);
    objects.recordSectionStep((list) =>
      list.map((object) => (chosen.has(object.id) ? edit(object) : object)),
    );
  };

  const actions: ObjectActions = {
    createBlock(type, content = {}, size = {}) {
      const stroke = type === "sketch" ? normalizeNewStroke(content as InkContent) : null;
      const { width = defaultSize(type).width, height = defaultSize(type).height } = stroke ?? size;
      const spot = stroke ? { x: 0, y: stroke.top, isBelow: false } : actions.freeSpot(width, height);
      const { layout, objects: present } = store.getState();
      const made: CanvasObject = {
        id: newObjectId(),
        type,
        x: spot.x,
        y: spot.y,
        width,
        height,
        zIndex: present.length + 1,
        content: stroke?.content ?? content,
        isEditing: opensInEditor(type, content),
        createdAt: nowInSeconds(),
      };
      const placed = intoSection(made, layout);
      objects.recordSectionStep([...present, placed]);
      actions.goTo(spot);
      if (type !== "sketch") store.setState({ selection: [made.id], tool: "select" });
      return placed;
    },
    freeSpot(width, height) {
      const view = viewport.visibleBox();
      const { layout, zoom } = store.getState();
      const headers = layout?.cells.map(({ top }) => ({ ...view, y: top, height: headerHeight })) ?? [];
      const toolbar = { ...view, height: TOOLBAR_HEIGHT / zoom };
      const spot = findFreeSpot(objects.onPage(), view, width, height, [toolbar, ...headers]);
      return sections.openAt(spot.y) > 0 ? actions.freeSpot(width, height) : spot;
    },
    goTo(spot) {
      if (spot.isBelow) viewport.scrollTo(spot.y - HEADROOM / store.getState().zoom);
    },
    select(ids) {
      if (ids.length > 0 || store.getState().selection.length > 0) store.setState({ selection: [...ids] });
    },
    remove(ids) {
      const chosen = new Set(ids);
      objects.recordSectionStep((list) => list.filter((object) => !chosen.has(object.id)));
      store.setState({ selection: [], lasso: [] });
    },
    bringToFront(ids) {
      const top = store
        .getState()
        .objects.reduce((highest, object) => Math.max(highest, object.zIndex || 0), 0);
      change(ids, (object) => ({ ...object, zIndex: top + 1 }));
    },
    sendToBack(ids) {
      const bottom = store
        .getState()
        .objects.reduce((lowest, object) => Math.min(lowest, object.zIndex || 1), Infinity);
      change(ids, (object) => ({ ...object, zIndex: Math.max(1, bottom - 1) }));
    },
    toggleLock: (ids) => change(ids, (object) => ({ ...object, isLocked: !object.isLocked })),
    acceptCandidate: (id) => change([id], (object) => ({ ...object, isCandidate: false })),
  };
  return actions;
}
