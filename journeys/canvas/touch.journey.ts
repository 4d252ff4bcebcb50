/*
 * Drives the notebook with simulated fingers: one finger scrolls until it is allowed to write, and
 * two fingers scroll or zoom. Touches go through a DevTools session and count from the page's
 * corner. Later checks rest on where the earlier gestures left the one stroke.
 */
import type { CDPSession } from "@playwright/test";
import { expect, test } from "../support/workspace";
import { hasInk, line, openNotebook, type Place } from "./notebook";

test.use({ hasTouch: true, viewport: { width: 1024, height: 768 } });

/** Puts fingers on the screen, leads each along its places, and lifts them. */
async function touch(session: CDPSession, [left, top]: Place, ...fingers: Place[][]): Promise<void> {
  const at = (step: number) =>
    fingers.map((places, id) => {
      // A finger with fewer places than the first rests at its last one.
      const [x, y] = places[Math.min(step, places.length - 1)] as Place;
      return { x: left + x, y: top + y, id };
    });
  const send = (type: "touchStart" | "touchMove" | "touchEnd", touchPoints: ReturnType<typeof at>) =>
    session.send("Input.dispatchTouchEvent", { type, touchPoints });
  await send("touchStart", at(0));
  // The first finger sets the number of moves, so a longer path of another would be cut short.
  for (let step = 1; step < (fingers[0]?.length ?? 0); step += 1) await send("touchMove", at(step));
  await send("touchEnd", []);
}

test("a finger writes once it may, two fingers scroll and zoom, and the ink stays where it was put", async ({
  page,
  workspace,
}) => {
  const paper = await openNotebook(page, workspace);
  const session = await page.context().newCDPSession(page);
  const box = await paper.boundingBox();
  const corner: Place = [box?.x ?? 0, box?.y ?? 0];

  // Without leave a finger moves the page.
  await touch(session, corner, line([200, 400], [200, 250]));
  const scrolled = (): Promise<number> => paper.evaluate((view) => view.scrollTop);
  // The finger travels 150 upwards; the limit leaves 10 of that to spare.
  await expect.poll(scrolled).toBeGreaterThan(140);
  expect(await hasInk(paper, [200, 300])).toBe(false);

  await page.getByRole("button", { name: "Finger scrolls" }).click();
  await touch(session, corner, line([200, 400], [300, 400]));
  await expect.poll(() => hasInk(paper, [250, 400])).toBe(true);

  const before = await scrolled();
  // Both fingers rise by 100 and keep their distance, so the page scrolls without zooming and the
  // ink goes from y 400 to 300.
  await touch(session, corner, line([200, 500], [200, 400]), line([300, 500], [300, 400]));
  await expect.poll(() => hasInk(paper, [250, 300])).toBe(true);
  expect((await scrolled()) - before).toBeCloseTo(100, 0);

  // Fingers that part from the stroke's middle double everything around it.
  await touch(session, corner, line([225, 300], [200, 300]), line([275, 300], [300, 300]));
  await expect(page.getByRole("button", { name: "200%" })).toBeVisible();
  // The fingers go from 50 to 100 apart around x 250. The stroke from 200 to 300 then spans 150 to
  // 350, which covers 170 and 330 but not 140.
  await expect.poll(() => hasInk(paper, [170, 300])).toBe(true);
  expect(await hasInk(paper, [330, 300])).toBe(true);
  expect(await hasInk(paper, [140, 300])).toBe(false);

  await page.getByRole("button", { name: "200%" }).click();
  await page.getByRole("button", { name: "Undo" }).click();
  // A single undo empties the history, so neither scrolling nor zooming has left a step or a stray
  // stroke in it.
  await expect(page.getByRole("button", { name: "Undo" })).toBeDisabled();
});
