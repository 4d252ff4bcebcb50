/*
 * Pins how a colour is read as a role, which notations of a colour are understood, and how stored
 * pens are repaired.
 */
import { expect, it } from "vitest";
import { classifyInkRole, defaultPens, normalizeInkSlots, parseInkColour } from "./roles";

// Pure blue has hue 240 and the blue pen about 216, within the 30 allowed. "#7d3bee" is a hair off
// the violet pen and still body text, as "ask" needs the exact colour.
it.each([
  ["#1c2536", "body"],
  [" #1B4F9C", "emphasis"],
  ["#0000ff", "emphasis"],
  ["#ff0000", "note"],
  ["rgb(0, 170, 0)", "subheading"],
  ["#808080", "body"],
  ["#9333ea", "body"],
  ["#7c3aed", "ask"],
  ["#7d3bee", "body"],
  ["no colour", "body"],
])("reads ink of %s as %s", (colour, role) => {
  expect(classifyInkRole(colour, defaultPens)).toBe(role);
});

it("reads short colours and channels", () => {
  expect(parseInkColour("#abc")).toEqual(parseInkColour("#aabbcc"));
  expect(parseInkColour("rgb(300, 0, 0)")).toEqual({ r: 300, g: 0, b: 0 });
  expect(parseInkColour("#abcd")).toBeNull();
});

it("makes five usable pens of whatever was stored", () => {
  // The second pen repeats the first one's colour and so takes the first free default. Nothing in
  // the third entry is usable.
  const slots = normalizeInkSlots([
    { value: "#1C2536", role: "ask", label: " Main " },
    { value: "#1c2536" },
    { value: "?", role: "title", label: " " },
  ]);
  expect(slots).toHaveLength(5);
  expect(slots[0]).toEqual({ id: "black", value: "#1c2536", role: "ask", label: "Main" });
  expect(slots[1]?.value).toBe("#1b4f9c");
  expect(slots[2]).toEqual(defaultPens[2]);
  expect(normalizeInkSlots(null)).toEqual(defaultPens);
});
