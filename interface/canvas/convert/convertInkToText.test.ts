/*
 * Runs the conversion against a real canvas state, with a fake bridge standing in for the model
 * and fixed strings for the pictures. Each test opens a canvas with some objects, lets the fake
 * answer, fail or change the page in the middle of reading, and then checks which objects are left
 * and what the status says.
 */
import { afterEach, expect, it, vi } from "vitest";
import type { InkRequest, NotebooksBridge } from "../../../bridge/notebooks";
import type { CanvasObject } from "../model/objects";
import { createCanvas, type Canvas } from "../state/canvas";
import { convertInkToText } from "./convertInkToText";

// Drawing needs a browser.
vi.mock("./inkPictures", () => ({
  // The two strings differ so that a fake model can tell from imageBase64 whether it was given the
  // ink or a picture.
  rasteriseSketchObjects: () => "ink",
  downscaleImageObject: async () => "picture",
}));

type Recognize = NotebooksBridge["notebookRecognizeInk"];

function object(id: string, type: string, y: number, content: object): CanvasObject {
  const common = { x: 0, width: 50, height: 10, zIndex: 1, isEditing: false, createdAt: 1 };
  return { id, type, y, ...common, content: { ...content } };
}
const stroke = (id: string, y = 0): CanvasObject =>
  object(id, "sketch", y, {
    points: [
      [0, 0],
      [50, 10],
    ],
  });

/**
 * The bridge is stubbed globally, since the code under test looks it up when it runs; afterEach
 * takes the stub away again.
 */
function open(objects: CanvasObject[], recognize: Recognize, filePath = "/p/a.rnb"): Canvas {
  vi.stubGlobal("desktopBridge", { notebookRecognizeInk: recognize });
  const canvas = createCanvas({ filePath, projectDir: "/p" });
  canvas.objects.start(objects);
  return canvas;
}

const answer = (latex: string): Awaited<ReturnType<Recognize>> => ({
  success: true,
  data: { latex, engine: "" },
});
/**
 * New blocks carry the current time in their id, so a run of five or more digits is shortened:
 * obj_latex_1234567890123 becomes obj_latex_….
 */
const ids = (canvas: Canvas): string[] =>
  canvas.store.getState().objects.map(({ id }) => id.replace(/\d{5,}/, "…"));

afterEach(() => vi.unstubAllGlobals());

it("takes away only ink that was read, and names what was left", async () => {
  const clip = object("clip", "image", 100, { src: "data:," });
  // The ink fails and the clip is answered, so the stroke must stay although text is placed.
  const canvas = open([stroke("a"), clip], async ({ strokeData }: InkRequest) =>
    strokeData?.imageBase64 === "ink" ? { success: false, error: "Too faint." } : answer("x"),
  );
  await convertInkToText(canvas, canvas.objects.onPage());
  expect(ids(canvas)).toEqual(["a", "clip", "obj_latex_…"]);
  expect(canvas.store.getState().status).toContain(
    "The handwriting could not be read and was left as it is.",
  );
});

it("leaves alone what was written while the model was reading", async () => {
  const canvas = open([stroke("a"), stroke("b", 20)], async () => {
    // While the model reads, one of the two strokes goes and a new one comes, so the page no
    // longer matches the selection that was passed in.
    canvas.objects.recordSectionStep((list) => [...list.filter(({ id }) => id !== "a"), stroke("new", 90)]);
    return answer("x");
  });
  await convertInkToText(canvas, canvas.objects.onPage());
  expect(ids(canvas)).toEqual(["new", "obj_latex_…"]);
  // One undo takes the text away and returns only b. The changes made during the reading are a
  // step of their own and stay.
  canvas.objects.undo();
  expect(ids(canvas)).toEqual(["b", "new"]);
});

it("replaces nothing once the handwriting is gone", async () => {
  const canvas = open([stroke("a")], async () => {
    canvas.remove(["a"]);
    return answer("x");
  });
  await convertInkToText(canvas, canvas.objects.onPage());
  expect(ids(canvas)).toEqual([]);
  expect(canvas.store.getState().status).toContain("nothing was replaced");
});

it("never shows a private notebook to a model", async () => {
  const recognize = vi.fn<Recognize>();
  // The folder named private in the path is what makes the notebook private here.
  const canvas = open([stroke("a")], recognize, "/p/private/a.rnb");
  await convertInkToText(canvas, canvas.objects.onPage());
  expect(recognize).not.toHaveBeenCalled();
  expect(canvas.store.getState().status).toContain("never sent to the assistant");
});
