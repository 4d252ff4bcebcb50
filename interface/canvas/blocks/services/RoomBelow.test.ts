/*
 * Checks that `RoomBelow` pushes lower objects by a block's growth and returns them when it
 * shrinks. Each step feeds the list from an earlier one back in, with the height the block had
 * before.
 */
import { expect, it } from "vitest";
import type { CanvasObject } from "../../model/objects";
import { RoomBelow } from "./RoomBelow";

const block = (id: string, y: number, height: number, x = 0): CanvasObject => ({
  id,
  type: "paragraph",
  x,
  y,
  width: 100,
  height,
  zIndex: 1,
  content: {},
  isEditing: false,
  createdAt: 1,
});
const inOne = (): null => null;
const places = (list: CanvasObject[]): string => list.map(({ id, y }) => `${id}${y}`).join(" ");
const withHeight = (list: CanvasObject[], id: string, height: number): CanvasObject[] =>
  list.map((object) => (object.id === id ? { ...object, height } : object));

it("moves what is below while a block is tall, and puts it back afterwards", () => {
  const room = new RoomBelow();
  const start = [block("a", 0, 50), block("note", 20, 10), block("b", 66, 40), block("c", 200, 40, 500)];
  // The block's end moves from 50 to 150, so what begins below 50 shifts by 100: b from 66 to 166,
  // and c too although it stands to the side. The note begins at 20 and stays.
  const open = room.adjust(withHeight(start, "a", 150), "a", 50, inOne);
  expect(places(open)).toBe("a0 note20 b166 c300");
  const taller = room.adjust(withHeight(open, "a", 170), "a", 150, inOne);
  expect(places(taller)).toBe("a0 note20 b186 c320");
  expect(places(room.adjust(withHeight(taller, "a", 60), "a", 170, inOne))).toBe("a0 note20 b76 c210");
});

it("puts things back also when undo has brought an older place back", () => {
  const room = new RoomBelow();
  const start = [block("a", 0, 50), block("b", 66, 40)];
  const open = room.adjust(withHeight(start, "a", 150), "a", 50, inOne);
  // Now b is shifted by 30, yet the next call gets the older list with a shift of 100. Earlier
  // shifts are remembered too, so b still returns to 66.
  const closed = room.adjust(withHeight(open, "a", 80), "a", 150, inOne);
  expect(places(closed)).toBe("a0 b96");
  expect(places(room.adjust(withHeight(open, "a", 50), "a", 150, inOne))).toBe("a0 b66");
});

it("leaves things where the user has put them meanwhile", () => {
  const room = new RoomBelow();
  const open = room.adjust([block("a", 0, 150), block("b", 66, 40)], "a", 50, inOne);
  // A shift of 334 was never made by a push, so 400 counts as b's own place.
  const moved = open.map((object) => (object.id === "b" ? { ...object, y: 400 } : object));
  expect(places(room.adjust(withHeight(moved, "a", 50), "a", 150, inOne))).toBe("a0 b400");
});
