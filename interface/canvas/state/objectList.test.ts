/*
 * Checks how changes to the objects become steps of the history, and who hears of them. The tests
 * work on a real store and list, without a canvas around them. Time is faked because a pause in
 * typing is what ends a step.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { block } from "../model/testObjects";
import { createCanvasStore } from "./canvasState";
import { createObjectList } from "./objectList";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

function open() {
  const store = createCanvasStore();
  const objects = createObjectList(store);
  objects.start([block("a", { content: { text: "" } }), block("b")]);
  const text = () => objects.byId.get("a")?.content.text;
  return { store, objects, text };
}

it("makes one step of what is typed without a pause, and keeps it apart from what follows", () => {
  const { store, objects, text } = open();
  objects.editContent("a", { text: "q" });
  objects.editContent("a", { text: "qu" });
  expect(store.getState().canUndo).toBe(false);
  // Exactly the typing pause, so "qu" becomes a step here.
  vi.advanceTimersByTime(700);
  objects.editContent("a", { text: "qubit" });
  // A patch first ends the typing still going on, so "qubit" and "other" are two steps.
  objects.patchContent("b", { text: "other" });
  objects.undo();
  expect(objects.byId.get("b")?.content.text).toBeUndefined();
  expect(text()).toBe("qubit");
  objects.undo();
  expect(text()).toBe("qu");
  objects.undo();
  expect(text()).toBe("");
  expect(store.getState().canUndo).toBe(false);
});

it("undoes typing that has not paused yet", () => {
  const { objects, text } = open();
  objects.editContent("a", { text: "slip" });
  // Undo records the unfinished typing before it steps back, which is why redo can bring "slip"
  // back.
  objects.undo();
  expect(text()).toBe("");
  objects.redo();
  expect(text()).toBe("slip");
});

it("opens no editor again that was closed since", () => {
  const { objects, text } = open();
  objects.toggleEditing("a", true);
  objects.patchContent("a", { text: "written" });
  objects.toggleEditing("a", false);
  // The first step was stored with the editor open; undo takes its text but keeps the editor as it
  // is now.
  objects.undo();
  expect(text()).toBe("");
  expect(objects.byId.get("a")?.isEditing).toBe(false);
});

it("keeps what follows by itself out of the history", () => {
  const { store, objects } = open();
  objects.patchContent("a", { text: "long" });
  // The heights join the step that the patch made, so a single undo reaches the start.
  objects.replaceCurrentStep((list) => list.map((object) => ({ ...object, height: 400 })));
  objects.undo();
  expect(store.getState().canUndo).toBe(false);
  objects.redo();
  expect(objects.byId.get("a")).toMatchObject({ height: 400, content: { text: "long" } });
});

it("goes back 199 steps at most", () => {
  const { store, objects, text } = open();
  // With the start this makes 206 states. The history keeps 200, so the start and texts 1 to 5
  // drop out and 6 is the oldest left.
  for (let step = 1; step <= 205; step += 1) objects.patchContent("a", { text: step });
  let steps = 0;
  while (store.getState().canUndo) {
    objects.undo();
    steps += 1;
  }
  expect(steps).toBe(199);
  expect(text()).toBe(6);
});

it("tells of a change to the listeners of that object only", () => {
  const { objects } = open();
  const [onA, onB] = [vi.fn(), vi.fn()];
  objects.subscribeTo("a", onA);
  objects.subscribeTo("b", onB);
  objects.editContent("a", { text: "x" });
  expect(onA).toHaveBeenCalledOnce();
  expect(onB).not.toHaveBeenCalled();
});
