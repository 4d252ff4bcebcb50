/*
 * Checks how Tab completes a typed path and how a saved file gets its ending, against a small
 * fixed listing.
 */
import { expect, it } from "vitest";
import { completePath, withExtension } from "./path";

const entries = [
  { name: "papers", path: "/p/papers", type: "folder" as const },
  { name: "Pages", path: "/p/Pages", type: "folder" as const },
  { name: "notes.md", path: "/p/notes.md", type: "file" as const },
];

// `papers` and `Pages` differ in case, yet `/p/p` fits both and stops at their shared `pa`.
// Without a fit the path stays unchanged.
it.each([
  ["/p/no", "/p/notes.md"],
  ["/p/pap", "/p/papers/"],
  ["/p/p", "/p/pa"],
  ["/p/", "/p/"],
  ["/p/x", "/p/x"],
])("Tab turns %s into %s", (typed, expected) => {
  expect(completePath(typed, entries)).toBe(expected);
});

it("gives a saved file its ending once", () => {
  const filters = [{ name: "BibTeX", extensions: ["bib", "bibtex"] }];
  expect(withExtension("/a/refs", filters)).toBe("/a/refs.bib");
  expect(withExtension("/a/refs.bibtex", filters)).toBe("/a/refs.bibtex");
  expect(withExtension("/a/refs", [])).toBe("/a/refs");
});
