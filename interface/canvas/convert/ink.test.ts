/*
 * Checks that strokes follow their block when they are restored, with one block that was moved and
 * one that was not.
 */
import { expect, it } from "vitest";
import type { CanvasObject } from "../model/objects";
import { strokesBack } from "./ink";

it("gives strokes back moved by as much as their block was", () => {
  const stroke = {
    id: "s",
    type: "sketch",
    x: 0,
    y: 10,
    width: 40,
    cellId: "a",
    content: {
      points: [
        [0, 0],
        [40, 5],
      ],
    },
  };
  const content = { inkStrokes: [stroke], inkBox: { x: 5, y: 5 } };
  // The block went from (5, 5) to (55, 35), so by 50 across and 30 down. The move down goes into
  // y, 10 + 30 = 40, while the move across goes into the points and the width, and x stays 0.
  const block = { id: "b", x: 55, y: 35, cellId: "b", content } as unknown as CanvasObject;
  expect(strokesBack(block, 7)).toEqual([
    {
      ...stroke,
      id: "obj_7_ink0",
      y: 40,
      width: 90,
      cellId: "b",
      content: {
        points: [
          [50, 0],
          [90, 5],
        ],
      },
    },
  ]);
  const still = { ...block, x: 5, y: 5 };
  expect(strokesBack(still, 7)[0]).toMatchObject({ y: 10, width: 40, content: stroke.content });
});
