/*
 * Checks which pages get drawn and in what order, for a view that stands, rushes by, meets the
 * document's ends or holds huge pages.
 */
import { describe, expect, it } from "vitest";
import { planDrawing } from "./drawPlan";

const PAGE = 760_000;

describe("the plan for drawing", () => {
  it("begins with the page under the eye and goes on where the reader goes", () => {
    const reading = { first: 20, last: 21, current: 21, direction: 1, lead: 0 } as const;
    // Pages in view come first by distance from 21, then one ahead, one behind and three more
    // ahead.
    expect(planDrawing(reading, 1000, PAGE).pages).toEqual([21, 20, 22, 19, 23, 24, 25]);
    const back = planDrawing({ ...reading, direction: -1 }, 1000, PAGE);
    expect(back.pages.slice(2, 5)).toEqual([19, 22, 18]);
  });

  it("aims at the pages that will be there when pages rush by", () => {
    const reading = { first: 20, last: 21, current: 20, direction: 1, lead: 3 } as const;
    const { pages } = planDrawing(reading, 1000, PAGE);
    // Counting starts at the trailing edge: 20 + 3 going down, 21 - 3 going up.
    expect(pages.slice(0, 2)).toEqual([23, 24]);
    expect(pages).toContain(21);
    expect(planDrawing({ ...reading, direction: -1 }, 1000, PAGE).pages.slice(0, 2)).toEqual([18, 17]);
  });

  it("stays inside the document", () => {
    const reading = { first: 1, last: 2, current: 1, direction: -1, lead: 2 } as const;
    expect(planDrawing(reading, 2, PAGE).pages).toEqual([1, 2]);
  });

  it("keeps fewer pages when they are large, but always those in view", () => {
    const reading = { first: 5, last: 7, current: 6, direction: 1, lead: 0 } as const;
    expect(planDrawing(reading, 9, PAGE).most).toBe(10);
    // 64 million pixels hold four such pages. In the next case they hold none, so the three in
    // view set the limit.
    expect(planDrawing(reading, 9, 16_000_000)).toMatchObject({ most: 4, pages: [6, 5, 7, 8] });
    expect(planDrawing(reading, 9, 900_000_000).pages).toEqual([6, 5, 7]);
  });
});
