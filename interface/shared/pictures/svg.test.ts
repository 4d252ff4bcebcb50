/*
 * Checks how drawings are cut out of text, sized and refused, and when their picture is out of
 * date.
 */
import { describe, expect, it } from "vitest";
import { needsRaster, normalizeSvg, svgHash, svgPlaceholder } from "./svg";

describe("a drawing from a model or the clipboard", () => {
  // Worked sizes: 10cm is 10 × 96 / 2.54 = 377.95, and half of that for a 200 by 100 box gives
  // 188.98. A width of 100% is no length, so the box decides.
  it.each([
    ['Here it is:\n<svg viewBox="0 0 200 100"><g/></svg> Done.', 200, 100],
    ['<svg width="10cm" viewBox="0 0 200 100"></svg>', 377.95, 188.98],
    ["<SVG width='2in' height='1.5e2'></SVG>", 192, 150],
    ['<svg width="100%" viewBox="0,0,30,40"></svg>', 30, 40],
    [svgPlaceholder, 240, 120],
  ])("gets a size: %s", (text, width, height) => {
    const result = normalizeSvg(text);
    expect(result).toMatchObject({ ok: true, width, height });
    expect(result.ok && result.svg).toMatch(/^<svg [^>]*xmlns="http:\/\/www.w3.org\/2000\/svg"/i);
    // Either order will do, since attributes that exist are replaced in place and new ones go to
    // the end.
    expect(result.ok && result.svg).toMatch(
      new RegExp(`width="${width}"[^>]*height="${height}"|height="${height}"[^>]*width="${width}"`),
    );
  });

  it.each([
    ["no drawing", "No <svg> element found."],
    ["<svg viewBox='0 0 1 1'>", "The <svg> element is not closed (no </svg>)."],
    ['<svg width="50%"></svg>', "The SVG has no size: give it a viewBox, or a width and height."],
  ])("%s is refused", (text, error) => {
    expect(normalizeSvg(text)).toEqual({ ok: false, error });
  });

  it("needs a new picture once it has changed", () => {
    expect(needsRaster({ svg: "<svg/>", rasterOf: svgHash("<svg/>") })).toBe(false);
    expect(needsRaster({ svg: "<svg />", rasterOf: svgHash("<svg/>") })).toBe(true);
    // A blank drawing needs no picture, though none was recorded.
    expect(needsRaster({ svg: " " })).toBe(false);
  });
});
