/*
 * Pins down which kind of tab a path opens in, what its title and address look like, and which
 * files get no tab. The cases also cover upper-case endings, names without a dot and characters
 * that an address must escape.
 */
import { expect, it } from "vitest";
import { baseName } from "../../../bridge/rules/paths";
import { tabForFile } from "./tabForFile";

it.each([
  ["/p/Paper.PDF", { type: "pdf", url: "/p/Paper.PDF" }],
  ["/p/refs.bib", { type: "note", title: "📚 refs.bib" }],
  ["/p/Makefile", { type: "note" }],
  ["/p/Dockerfile", { type: "code" }],
  ["/p/fit.py", { type: "code" }],
  ["/p/notes.txt", { type: "note" }],
  ["/p/ink.rnb", { type: "notebook" }],
  ["/p/data.ipynb", { type: "jupyter" }],
  ["C:\\papers\\a.mp4", { type: "video", url: "app-file:///C:/papers/a.mp4" }],
  ["/p/50% of #1?.html", { type: "browser", url: "app-file:///p/50%25%20of%20%231%3F.html" }],
])("%s opens as %j", (path, expected) => {
  expect(tabForFile({ name: baseName(path), path })).toMatchObject({ id: path, ...expected });
});

it("leaves archives and programs to the file manager", () => {
  // The last ending decides: gz counts as "outside", so the result is null.
  expect(tabForFile({ name: "data.tar.gz", path: "/p/data.tar.gz" })).toBeNull();
});
