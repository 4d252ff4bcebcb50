/*
 * Takes three strokes through lasso, move, eraser and undo, then compares the drawn pixels, the
 * saved file and the reopened page. Later steps count on the places that earlier ones left behind.
 */
import type { InkStroke } from "../../interface/canvas/model/objects";
import { expect, test } from "../support/workspace";
import { hasInk, line, openNotebook, Pen, readNotebook, reopenNotebook, type Place } from "./notebook";

test("ink is written, moved, erased and brought back, and is there after the tab was closed at once", async ({
  page,
  workspace,
}) => {
  const paper = await openNotebook(page, workspace);
  const pen = await Pen.on(page, paper);
  for (const y of [200, 240, 280]) await pen.write(...line([200, y], [320, y]));
  await expect.poll(() => hasInk(paper, [260, 240])).toBe(true);

  await page.getByRole("button", { name: /^Lasso/ }).click();
  const around: Place[] = [
    [180, 180],
    [340, 180],
    [340, 300],
    [180, 300],
    [180, 190],
  ];
  await pen.write(...around);
  await expect(page.getByText("3 Selected")).toBeVisible();
  // Dragging the selection by 100 both ways takes the middle stroke from y 240 to 340, and its
  // centre from x 260 to 360.
  await pen.write(...line([260, 230], [360, 330]));
  await expect.poll(() => hasInk(paper, [360, 340])).toBe(true);
  expect(await hasInk(paper, [260, 240])).toBe(false);

  await page.getByRole("button", { name: "Eraser Tool" }).click();
  // The eraser ends 10 below the right end of the lowest stroke, now at (420, 380), and still
  // takes the whole stroke away.
  await pen.write(...line([420, 410], [420, 390]));
  await expect.poll(() => hasInk(paper, [360, 380])).toBe(false);
  await page.keyboard.press("Control+z");
  await expect.poll(() => hasInk(paper, [360, 380])).toBe(true);

  await page.getByRole("button", { name: "Close tab" }).click();
  await expect(paper).toBeHidden();
  // A stored y is 40 less than the one in view, so 300 is saved as 260.
  const strokes = [300, 340, 380].map((y) => expect.objectContaining({ type: "sketch", y: y - 40 }));
  await expect.poll(async () => (await readNotebook(workspace)).objects).toEqual(strokes);
  const { objects } = await readNotebook(workspace);
  const { points, pressures } = (objects[0] as InkStroke).content;
  expect(points).toEqual(line([300, 0], [420, 0]));
  expect(pressures?.[0]).toBeCloseTo(0.2);
  // The last move counts here, not the release, which is sent with a force of 0.
  expect(pressures?.at(-1)).toBeCloseTo(0.9);

  const again = await reopenNotebook(page);
  for (const y of [300, 340, 380]) await expect.poll(() => hasInk(again, [360, y])).toBe(true);
  expect(await hasInk(again, [260, 240])).toBe(false);
});
