import { defaultSize, type CanvasObject } from "./objects";

/**
 * Files from elsewhere may lack fields on which everything else relies: they get the usual ones, so that
 * nothing on a page is out of reach. The same list when nothing is missing.
 */
export function completeObjects(objects: CanvasObject[]): CanvasObject[] {
  return objects.every(isComplete)
    ? objects
    : objects.map((object) => (isComplete(object) ? object : complete(object)));
}

const NUMBERS = ["x", "y", "width", "height", "zIndex"] as const;

function isComplete(object: CanvasObject): boolean {
  const { content } = object as Partial<CanvasObject>;
  return (
    typeof content === "object" && content !== null && NUMBERS.every((key) => Number.isFinite(object[key]))
  );
}

function complete(object: CanvasObject): CanvasObject {
  const usual = { x: 0, y: 0, zIndex: 1, ...defaultSize(object.type) };
  const missing = NUMBERS.filter((key) => !Number.isFinite(object[key]));
  return {
    ...object,
    ...Object.fromEntries(missing.map((key) => [key, usual[key]])),
    content: (object as Partial<CanvasObject>).content ?? {},
  };
}
