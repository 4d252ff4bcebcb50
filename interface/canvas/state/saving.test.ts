/*
 * Runs the saving of a notebook against a host that lives in memory. A change in the object list
 * reaches the store, starts a timer and ends as a call on the faked bridge, which alters `file`;
 * the tests then compare the file with what the canvas shows. The file counts revisions and
 * refuses a save built on an old one, which is how conflicts come about. Since pauses and retries
 * run on faked time, nothing is saved until a test advances the clock or calls `save`.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { DesktopBridge } from "../../../bridge";
import type { CanvasObject } from "../../../bridge/notebooks";
import { block } from "../model/testObjects";
import { createCanvasStore } from "./canvasState";
import { createObjectList } from "./objectList";
import { createSaving } from "./saving";

type Delta = Parameters<NonNullable<DesktopBridge["notebookSaveDelta"]>>[0];

/** A notebook's file, which answers as the host does. */
function fileOf(...objects: CanvasObject[]) {
  // Copied here and in `put`, so that the file and the canvas share no objects. A string in
  // `failure` is answered as a refusal, while an `Error` makes the call itself reject.
  const file = { revision: 1, objects: structuredClone(objects), failure: null as Error | string | null };
  const answer = async <Fields extends object>(base: number | undefined, work: () => Fields) => {
    if (file.failure instanceof Error) throw file.failure;
    if (file.failure) return { success: false as const, error: file.failure };
    // Loading passes no base and so never conflicts.
    if (base !== undefined && base !== file.revision) {
      return { success: false as const, error: "Changed elsewhere.", stale: true };
    }
    return { success: true as const, ...structuredClone(work()) };
  };
  // Tests also call this directly to play another program that writes the file; the higher
  // revision makes the window's base stale.
  const put = (objects: CanvasObject[]) => {
    file.objects = structuredClone(objects);
    file.revision += 1;
    return { revision: file.revision };
  };
  const bridge = {
    notebookLoad: vi.fn(() =>
      answer(undefined, () => ({
        data: { id: "nb", title: "Ink", objects: file.objects },
        revision: file.revision,
      })),
    ),
    notebookSave: vi.fn((request: { objects: CanvasObject[]; baseRevision?: number }) =>
      answer(request.baseRevision, () => put(request.objects)),
    ),
    notebookSaveDelta: vi.fn(({ baseRevision, changed, removed }: Delta) =>
      answer(baseRevision, () => {
        // A map keeps changed objects in their places and puts new ones at the end.
        const byId = new Map(file.objects.map((object) => [object.id, object]));
        for (const id of removed) byId.delete(id);
        for (const object of changed) byId.set(object.id, object as CanvasObject);
        return put([...byId.values()]);
      }),
    ),
  };
  globalThis.desktopBridge = bridge;
  return { file, bridge, put };
}

async function open() {
  const store = createCanvasStore();
  const objects = createObjectList(store);
  const pointer: { id: number | null } = { id: null };
  const saving = createSaving({ place: { filePath: "/p/Ink.rnb" }, store, objects, pointer });
  // Without the "ready" phase nothing counts as unsaved, so a failed load leaves saving off.
  if (await saving.load()) store.setState({ phase: "ready" });
  const add = (id: string) => objects.recordSectionStep((list) => [...list, block(id)]);
  return { store, objects, pointer, saving, add };
}

const ids = (objects: { id: string }[]) => objects.map(({ id }) => id);

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  delete globalThis.desktopBridge;
});

it("sends only what changed, a pause after the last change", async () => {
  const { file, bridge } = fileOf(block("a"), block("b"));
  const { add, saving } = await open();
  add("c");
  await vi.advanceTimersByTimeAsync(1400);
  add("d");
  // The second change restarted the pause of 1500, so 100 are still missing here.
  await vi.advanceTimersByTimeAsync(1400);
  expect(bridge.notebookSaveDelta).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(100);
  const sent = bridge.notebookSaveDelta.mock.lastCall?.[0] as Delta;
  expect(ids(sent.changed)).toEqual(["c", "d"]);
  expect(sent.removed).toEqual([]);
  expect(sent.order).toBeUndefined();
  expect(ids(file.objects)).toEqual(["a", "b", "c", "d"]);
  expect(saving.isDirty()).toBe(false);
});

it("saves while somebody writes without a pause", async () => {
  const { file } = fileOf();
  const { add } = await open();
  // Strokes come every 500, too often for the pause to run out. The limit of 8000 from the first
  // unsaved change forces a save, which takes the 16 strokes made until then.
  for (let stroke = 0; stroke < 20; stroke += 1) {
    add(`stroke ${stroke}`);
    await vi.advanceTimersByTimeAsync(500);
  }
  expect(file.objects.length).toBeGreaterThan(10);
});

it("waits for the pen, but not for ever", async () => {
  const { bridge } = fileOf(block("a"));
  const { add, pointer } = await open();
  add("b");
  pointer.id = 1;
  // With the pen down the timer looks again every 400, from 1500 on. The first look past the limit
  // of 30,000 comes at 30,300, within the next advance.
  await vi.advanceTimersByTimeAsync(29_000);
  expect(bridge.notebookSaveDelta).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(2000);
  expect(bridge.notebookSaveDelta).toHaveBeenCalledOnce();
});

it("keeps what another window has saved meanwhile", async () => {
  const { file, put } = fileOf(block("a"), block("b"));
  const { objects, add, saving, store } = await open();
  // The window still builds on revision 1, so its save is refused, it takes over this list, and
  // then it writes again.
  put([block("b", { x: 555 }), block("theirs")]);
  add("mine");
  await saving.save();
  expect(ids(file.objects).toSorted()).toEqual(["b", "mine", "theirs"]);
  expect(objects.byId.get("b")?.x).toBe(555);
  // The outside change went into every step of the history, so undo takes back "mine" without
  // bringing "a" back.
  objects.undo();
  expect(ids(store.getState().objects)).toEqual(["b", "theirs"]);
});

it("shows what others have written without writing it back", async () => {
  const { bridge, file, put } = fileOf(block("a"), block("b"));
  const { objects, saving } = await open();
  // Another program may leave out what it does not know.
  const bare = { ...block("bare"), content: undefined, y: undefined } as unknown as CanvasObject;
  put([block("b", { x: 555, isEditing: true }), block("theirs"), block("a"), bare]);
  await saving.catchUp(file.revision);
  expect(ids(objects.onPage()).toSorted()).toEqual(["a", "b", "bare", "theirs"]);
  expect(objects.byId.get("b")).toMatchObject({ x: 555, isEditing: false });
  expect(objects.byId.get("bare")).toMatchObject({ y: 0, content: {} });
  // Taking over changes the list and so starts the save timer. When that runs out, the merged list
  // already counts as saved and nothing is sent.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(bridge.notebookSaveDelta).not.toHaveBeenCalled();
  expect(saving.isDirty()).toBe(false);
});

it("writes one state after another, the latest last", async () => {
  const { file, bridge } = fileOf(block("a"));
  const { add, saving } = await open();
  const slow = bridge.notebookSaveDelta.getMockImplementation();
  // The file changes only after 5000, so a second save that did not wait would overlap with this
  // one.
  bridge.notebookSaveDelta.mockImplementationOnce(async (request) => {
    await new Promise((resolve) => setTimeout(resolve, 5000));
    return slow?.(request) as never;
  });
  add("b");
  const first = saving.save();
  add("c");
  // This waits for the first save and then reads the list afresh, which is how "c" gets in.
  const second = saving.save();
  expect(saving.isDirty()).toBe(true);
  await vi.advanceTimersByTimeAsync(4000);
  expect(bridge.notebookSaveDelta).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(2000);
  await Promise.all([first, second]);
  expect(ids(file.objects)).toEqual(["a", "b", "c"]);
  expect(saving.isDirty()).toBe(false);
});

it.each([["The disk is full."], [new Error("The disk is full.")]])(
  "says why a save failed, and saves everything once it can",
  async (failure) => {
    const { file, bridge } = fileOf(block("a"));
    const { add, saving, store } = await open();
    add("b");
    file.failure = failure;
    await expect(saving.save()).rejects.toThrow("The disk is full.");
    expect(store.getState()).toMatchObject({ isSaving: false, problem: "The disk is full." });
    expect(saving.isDirty()).toBe(true);
    file.failure = null;
    // A failure plans the next try after 8000. That try sends the whole notebook, hence
    // `notebookSave` and not the delta.
    await vi.advanceTimersByTimeAsync(8000);
    expect(bridge.notebookSave).toHaveBeenCalledOnce();
    expect(ids(file.objects)).toEqual(["a", "b"]);
    expect(store.getState().problem).toBe("");
  },
);

it("goes on from what the user sees when a save arrived and its answer did not", async () => {
  const { file, bridge } = fileOf(block("a"), block("b"));
  const { objects, add, saving } = await open();
  const store = bridge.notebookSaveDelta.getMockImplementation();
  // The file takes the save and moves to revision 2, but the window hears of an error and stays at
  // 1.
  bridge.notebookSaveDelta.mockImplementationOnce(async (request) => {
    await store?.(request);
    throw new Error("Quillmar was restarted before this was done.");
  });
  add("moved");
  add("erased");
  objects.recordSectionStep((list) => list.filter(({ id }) => id !== "b"));
  await expect(saving.save()).rejects.toThrow();
  objects.recordSectionStep((list) =>
    list.flatMap((object) =>
      object.id === "erased" ? [] : object.id === "moved" ? { ...object, x: 99 } : object,
    ),
  );
  // The old base is refused, so the window loads the file. It recognises there what it had sent
  // itself; otherwise "erased" would come back as somebody else's object.
  await saving.save();
  expect(file.objects.map(({ id, x }) => [id, x])).toEqual([
    ["a", block("a").x],
    ["moved", 99],
  ]);
  expect(ids(objects.onPage())).toEqual(["a", "moved"]);
});

it("leaves alone another notebook that has taken the file's place", async () => {
  const { file, bridge } = fileOf(block("a"));
  const { objects, add, saving } = await open();
  // Makes the next save stale, which forces the load that the answer below is meant for.
  file.revision += 1;
  bridge.notebookLoad.mockResolvedValueOnce({
    success: true,
    data: { id: "another", title: "Other", objects: [] },
    revision: 9,
  });
  add("b");
  await expect(saving.save()).rejects.toThrow("Another notebook is in this file now");
  // The check of the id comes before any merging, so the window keeps its own objects.
  expect(ids(objects.onPage())).toEqual(["a", "b"]);
});

it("never writes over a notebook that could not be opened", async () => {
  const { file, bridge } = fileOf(block("a"));
  file.failure = "This notebook is damaged.";
  const { add, saving, store } = await open();
  // The host would accept a save from here on, so it is the failed phase alone that prevents one.
  file.failure = null;
  expect(store.getState()).toMatchObject({ phase: "failed", problem: "This notebook is damaged." });
  add("b");
  await saving.save();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(bridge.notebookSave).not.toHaveBeenCalled();
  expect(ids(file.objects)).toEqual(["a"]);
});
