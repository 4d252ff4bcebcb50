import { isStroke, type InkStroke } from "../model/objects";
import { StrokeIndex } from "../model/strokeIndex";
import type { ObjectList } from "./objectList";

/** The visible strokes by the section that they name; those without one are under the empty text. */
export type InkIndex = ReadonlyMap<string, StrokeIndex>;

export function sectionOf(stroke: { cellId?: string | null }): string {
  return stroke.cellId ?? "";
}

/** Follows the notebook's strokes, so that drawing, erasing and the lasso look only where they have to. */
export function createInkIndex(objects: ObjectList): InkIndex {
  const sections = new Map<string, StrokeIndex>();
  const indexOf = (stroke: InkStroke): StrokeIndex => {
    const key = sectionOf(stroke);
    const known = sections.get(key) ?? new StrokeIndex();
    sections.set(key, known);
    return known;
  };
  objects.subscribe(({ removed, added }) => {
    for (const object of removed) if (isStroke(object)) indexOf(object).remove(object.id);
    for (const object of added) if (isStroke(object) && !object.hidden) indexOf(object).add(object);
  });
  return sections;
}
