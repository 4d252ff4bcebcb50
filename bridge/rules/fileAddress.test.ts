/*
 * Checks that a path survives the trip into an address and back, and that addresses stored without
 * encoding can still be read.
 */
import { expect, it } from "vitest";
import { fileAddress, filePathOf, isFileAddress, oldFilePathOf } from "./fileAddress";

it.each([
  "/home/ana/notes.html",
  "/home/ana/50% done?.html",
  "/home/ana/C# notes & more.html",
  "/home/ana/100%25.html",
  "/home/ana/Übersicht 🎉.mp4",
  "C:/papers/a b.mp4",
])("an address leads back to %s", (path) => {
  const address = fileAddress(path);
  expect(filePathOf(address)).toBe(path);
  // Both parts stay empty only because "#" and "?" in a name are encoded; a bare "#" would end the
  // path at "/home/ana/C".
  expect(new URL(address).hash + new URL(address).search).toBe("");
});

// In the last row "% d" is no valid escape, so decoding throws and the text is kept as it stands.
it.each([
  ["app-file:///home/ana/a b.html", "/home/ana/a b.html"],
  ["app-file:////home/ana/a.html", "/home/ana/a.html"],
  ["file:///home/ana/a%20b.html#part?x=1", "/home/ana/a b.html"],
  ["app-file:///C:/papers/a.mp4", "C:/papers/a.mp4"],
  ["app-file:///home/ana/50% done.html", "/home/ana/50% done.html"],
])("reads %s", (address, path) => {
  expect(filePathOf(address)).toBe(path);
});

it("reads every character of an address that was stored without encoding as the name", () => {
  expect(oldFilePathOf("app-file:////home/ana/C# 100%25?.html")).toBe("/home/ana/C# 100%25?.html");
});

it("knows the two schemes of files", () => {
  expect(["app-file:///a", "FILE:///a", "https://a.org", "/a"].map(isFileAddress)).toEqual([
    true,
    true,
    false,
    false,
  ]);
});
