/*
 * Pins how paths are joined, judged private and made relative, whatever their slashes and case.
 * Each table pairs an input with its answer, so a new spelling needs only a new row. The paths are
 * plain strings; none has to exist.
 */
import { describe, expect, it } from "vitest";
import { isPrivatePath, isPrivateRelativePath, joinPath, privateNotice, relativeTo } from "./paths";

describe("joinPath", () => {
  it.each([
    ["C:\\Users\\me\\proj\\", ["markdowns", "Notes.md"], "C:/Users/me/proj/markdowns/Notes.md"],
    ["/home/a/proj", ["/latex/", "", undefined, "main.tex"], "/home/a/proj/latex/main.tex"],
    ["", ["code"], "code"],
    ["/", ["a"], "/a"],
  ])("joins %s with %j", (root, segments, expected) => {
    // The root "/" leaves an empty part that is kept, giving "/a"; an empty root is dropped,
    // giving "code".
    expect(joinPath(root, ...segments)).toBe(expected);
  });
});

describe("the private folder", () => {
  it.each([
    ["private/keys.txt", true],
    ["./Private/a.pdf", true],
    ["private", true],
    ["a/../private/b", true],
    ["PRIVATE. /x", true],
    ["privaté/x", true],
    ["pr\u0131vate/x", true],
    ["pri\u200bvate/x", true],
    ["ｐｒｉｖａｔｅ/x", true],
    ["../private/b", false],
    ["latex/private/x.tex", false],
    ["private-old/x", false],
    ["   ", false],
  ])("judges %j as %s", (path, expected) => {
    // Dots are resolved first: "a/../private/b" counts, while "../private/b" climbs above its
    // start and does not.
    expect(isPrivateRelativePath(path)).toBe(expected);
  });

  it.each([
    ["c:/users/me/proj/PRIVATE/x.pdf", true],
    ["C:\\Users\\me\\Proj\\private\\x.pdf", true],
    ["C:/Users/me/Proj/private-old/x.pdf", false],
    ["C:/Users/me/Other/private/x.pdf", false],
    ["C:/Users/me/Proj", false],
  ])("places %s in the project", (path, expected) => {
    // The root has four segments, so the fifth decides; the root itself has none and is not
    // private.
    expect(isPrivatePath(path, "C:\\Users\\me\\Proj")).toBe(expected);
  });

  it("cannot place an absolute path without a project", () => {
    expect(isPrivatePath("/home/me/proj/private/x", null)).toBe(false);
  });

  it("names the file in its message", () => {
    expect(privateNotice("C:\\proj\\private\\grades.csv")).toMatch(/^grades\.csv is in your private/);
    expect(privateNotice()).toMatch(/^This file is/);
  });
});

it("tells what lies inside a folder", () => {
  expect(relativeTo("/home/me/Proj", "/home/me/proj/a/B.txt")).toBe("a/B.txt");
  // The closing slash put after the root keeps "proj" from matching "project".
  expect(relativeTo("/home/me/proj", "/home/me/project/a")).toBeNull();
});
