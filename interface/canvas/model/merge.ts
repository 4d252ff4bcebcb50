import { isFlowBlock } from "./flow";
import { newObjectId, type CanvasObject } from "./objects";

/** What another window or program has done to a notebook since this one last agreed with the file. */
export interface OutsideChange {
  /** The values that this window knew, by id. */
  known: ReadonlyMap<string, CanvasObject>;
  /** The file's objects: those that are as they were known keep their value. */
  now: CanvasObject[];
  /** New and changed objects. */
  changed: ReadonlyMap<string, CanvasObject>;
  removed: ReadonlySet<string>;
}

export function outsideChange(known: CanvasObject[], file: CanvasObject[]): OutsideChange {
  const before = byId(known);
  const now = file.map((object) => {
    const old = before.get(object.id);
    const theirs = withOwnView(old, object);
    return old && JSON.stringify(old) === JSON.stringify(theirs) ? old : theirs;
  });
  const ids = new Set(now.map((object) => object.id));
  return {
    known: before,
    now,
    changed: byId(now.filter((object) => before.get(object.id) !== object)),
    removed: new Set([...before.keys()].filter((id) => !ids.has(id))),
  };
}

/** Each window opens its own editors, and lays out flowing text for its own width. */
function withOwnView(old: CanvasObject | undefined, theirs: CanvasObject): CanvasObject {
  const isEditing = old?.isEditing ?? false;
  if (!old || !isFlowBlock(theirs)) return theirs.isEditing === isEditing ? theirs : { ...theirs, isEditing };
  const { y, width, height } = old;
  return { ...theirs, isEditing, y, width, height };
}

/** What people write into blocks. */
const WRITTEN = ["text", "latex", "code", "rows", "svg"];
const GAP = 24;

/**
 * Blocks of others whose text this window would write over with its own, since both have changed it. They
 * are kept as blocks of their own, beside those of this window.
 */
export function keptBeside(objects: CanvasObject[], { known, changed }: OutsideChange): CanvasObject[] {
  return objects.flatMap((ours, index) => {
    const theirs = changed.get(ours.id);
    const before = known.get(ours.id);
    if (!theirs || !before || before === ours) return [];
    const [old, their, own] = [textsOf(before), textsOf(theirs), textsOf(ours)];
    const isLost = old.some((text, at) => their[at] !== text && own[at] !== text && their[at] !== own[at]);
    if (!isLost) return [];
    return { ...theirs, id: newObjectId(`kept${index}`), x: theirs.x + theirs.width + GAP, isEditing: false };
  });
}

function textsOf({ content }: Partial<CanvasObject>): string[] {
  return WRITTEN.map((key) => JSON.stringify(content?.[key]) ?? "");
}

/**
 * What a window knows of the file after a save that nobody answered: where the file holds what was sent,
 * that has arrived and is no change from elsewhere.
 */
export function knownAfterSending(
  known: CanvasObject[],
  sent: CanvasObject[],
  now: CanvasObject[],
): CanvasObject[] {
  const [before, ours, theirs] = [byId(known), byId(sent), byId(now)];
  return [...new Set([...before.keys(), ...ours.keys()])].flatMap((id) => {
    const [old, own] = [before.get(id), ours.get(id)];
    const hasArrived = old === own || JSON.stringify(own) === JSON.stringify(theirs.get(id));
    return (hasArrived ? own : old) ?? [];
  });
}

function byId(objects: CanvasObject[]): Map<string, CanvasObject> {
  return new Map(objects.map((object) => [object.id, object]));
}

/**
 * Brings it into a list of this window. Where both have changed an object, each keeps what it has changed
 * of it: one window's text survives the other one's new height. Of one and the same field, this window's
 * value stays.
 */
export function applyOutsideChange(
  objects: CanvasObject[],
  { known, changed, removed }: OutsideChange,
): CanvasObject[] {
  const present = new Set(objects.map((object) => object.id));
  const isUntouched = (object: CanvasObject): boolean => known.get(object.id) === object;
  return [
    ...objects
      .filter((object) => !(removed.has(object.id) && isUntouched(object)))
      .map((object) => {
        const theirs = changed.get(object.id);
        if (!theirs) return object;
        const before = known.get(object.id);
        return isUntouched(object) || !before ? theirs : mergeObjects(before, theirs, object);
      }),
    // What this window has removed stays removed.
    ...[...changed.values()].filter((object) => !present.has(object.id) && !known.has(object.id)),
  ];
}

function mergeObjects(before: CanvasObject, theirs: CanvasObject, ours: CanvasObject): CanvasObject {
  const content = mergeFields(before.content ?? {}, theirs.content ?? {}, ours.content ?? {});
  return { ...mergeFields({ ...before }, { ...theirs }, { ...ours }), content } as CanvasObject;
}

type Fields = Record<string, unknown>;

/** Theirs with every field that we have changed, set or taken away. */
function mergeFields(before: Fields, theirs: Fields, ours: Fields): Fields {
  const merged = { ...theirs };
  for (const key of new Set([...Object.keys(before), ...Object.keys(ours)])) {
    if (before[key] === ours[key] || JSON.stringify(before[key]) === JSON.stringify(ours[key])) continue;
    if (key in ours) merged[key] = ours[key];
    else delete merged[key];
  }
  return merged;
}
