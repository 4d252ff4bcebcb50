/*
 * Plays two windows that start from one known list and edit it separately, then brings the other
 * window's changes into this one's list. Fields changed on one side survive, and this window's
 * value wins where both changed the same field.
 */
import { expect, it } from "vitest";
import { applyOutsideChange, outsideChange } from "./merge";
import type { CanvasObject } from "./objects";

const block = (id: string, text: string, more: Partial<CanvasObject> = {}): CanvasObject => ({
  id,
  type: "paragraph",
  x: 0,
  y: 0,
  width: 9,
  height: 9,
  zIndex: 1,
  content: { text },
  isEditing: false,
  createdAt: 1,
  ...more,
});

/**
 * Clones share no identity with the known objects, as after reading a file, so unchanged ones must
 * be recognised by their serialized value.
 */
const copy = (list: CanvasObject[]): CanvasObject[] => structuredClone(list);

it("keeps what each of two windows has done to a notebook", () => {
  const known = [
    block("typed", "old"),
    block("both", "old"),
    block("gone", ""),
    block("dropped", ""),
    block("same", ""),
  ];
  const [typed, both, , dropped, same] = known as [
    CanvasObject,
    CanvasObject,
    CanvasObject,
    CanvasObject,
    CanvasObject,
  ];
  // There: a text, another text, one block deleted and one new.
  const theirs = copy([
    block("typed", "theirs"),
    block("both", "theirs"),
    dropped,
    same,
    block("new there", ""),
  ]);
  // Here: only the height of the first, the same text of the second, one deleted and one new.
  const ours = [
    { ...typed, height: 50 },
    { ...both, content: { text: "ours" } },
    known[2] as CanvasObject,
    same,
    block("new here", ""),
  ];
  // `gone` leaves only because this window still holds the known value itself; an edited one would
  // stay. `dropped` is not brought back, being known and unchanged there.
  const merged = applyOutsideChange(ours, outsideChange(known, theirs));
  expect(merged.map(({ id, height, content }) => `${id}: ${String(content.text)} ${height}`)).toEqual([
    "typed: theirs 50",
    "both: ours 9",
    "same:  9",
    "new here:  9",
    "new there:  9",
  ]);
  expect(merged[2]).toBe(same);
});
