/*
 * Follows a file from its path to its extension, its language record and the command that runs it,
 * and checks how a text is cut into cells. The expected commands are written out in full, so a
 * changed template for gcc, bash or tsx fails here too.
 */
import { describe, expect, test } from "vitest";
import { cellAtOffset, isCellMarkerLine, splitIntoCells } from "./cells";
import { extensionOfPath, languageForExtension, scriptExtensions } from "./registry";
import { buildRunCommand, shellKindOf } from "./runCommand";

// Only the part after the last slash or backslash counts, so "folder.py/" has an empty name. A dot
// at position 0, as in ".bashrc", begins no extension.
test.each([
  [String.raw`C:\proj\Dockerfile.dev`, "dockerfile"],
  ["src/CMakeLists.txt", "cmake"],
  ["Main.CPP", "cpp"],
  [".bashrc", ""],
  ["Makefile", ""],
  ["data.tar.gz", "gz"],
  ["folder.py/", ""],
])("the language of %s is told by %j", (path, extension) => {
  expect(extensionOfPath(path)).toBe(extension);
});

test("an unknown extension opens as plain text under its own name", () => {
  expect(languageForExtension("xyz")).toEqual({ label: "XYZ", tabSize: 2 });
  expect(languageForExtension("").label).toBe("Plain text");
  // The table's order is kept: the keys after "dockerfile" are "txt", "tex" and "pyi", which don't
  // count as code.
  expect([scriptExtensions.length, scriptExtensions[0], scriptExtensions.at(-1)]).toEqual([
    44,
    "py",
    "dockerfile",
  ]);
});

// The path with "$&{out}" must come through untouched: the placeholders are filled in one pass by
// a function, so nothing within a path is expanded.
test.each([
  ["c", "/a/b.c", "posix", "gcc '/a/b.c' -O2 -lm -o '/a/b' && '/a/b'"],
  ["c", "C:/a/b.c", "cmd", String.raw`gcc "C:\a\b.c" -O2 -lm -o "C:\a\b.exe" && "C:\a\b.exe"`],
  ["sh", "/tmp/it's.sh", "posix", String.raw`bash '/tmp/it'\''s.sh'`],
  ["sh", "/tmp/$&{out}.sh", "posix", "bash '/tmp/$&{out}.sh'"],
  ["ts", "/a/b.ts", "posix", "npx tsx '/a/b.ts'"],
  ["py", "/a/b.py", "posix", null],
  ["h", "/a/b.h", "posix", null],
] as const)("a %s file at %s runs in a %s shell", (extension, path, shell, command) => {
  expect(buildRunCommand(extension, path, shell)).toBe(command);
});

test("only Windows has the Windows shell", () => {
  // "darwin" contains "win", but not at its start.
  expect(["win32", "Win32", "Windows", "darwin", "Linux x86_64"].map(shellKindOf)).toEqual([
    "cmd",
    "cmd",
    "cmd",
    "posix",
    "posix",
  ]);
});

describe("code cells", () => {
  test("begin at their markers, and code above the first one is a cell too", () => {
    const text = "import x\n# %% Load\r\ny = 1\n\n  #%%\nz = 2";
    const cells = splitIntoCells(text, "hash");
    expect(cells.map(({ index, startLine, endLine, title }) => [index, startLine, endLine, title])).toEqual([
      [1, 1, 1, ""],
      [2, 2, 4, "Load"],
      [3, 5, 6, ""],
    ]);
    // A cell's range stops before the line break that parts it from the next.
    expect(cells.map(({ from, to }) => text.slice(from, to))).toEqual([
      "import x",
      "# %% Load\r\ny = 1\n",
      "  #%%\nz = 2",
    ]);
  });

  test("leave out blank lines above the first marker; the cursor there is in the first cell", () => {
    expect(splitIntoCells("\n\n# %%\na", "hash")).toMatchObject([{ startLine: 3, endLine: 4, index: 1 }]);
    expect(cellAtOffset("\n\n# %%\na", 0, "hash").startLine).toBe(3);
  });

  test("are one in a text without markers", () => {
    const whole = { from: 0, to: 0, startLine: 1, endLine: 1, index: 1, title: "" };
    expect(splitIntoCells("", "hash")).toEqual([whole]);
    // Without a cell style no line is a marker.
    expect(splitIntoCells("# %%\na\n# %%", undefined)).toMatchObject([{ startLine: 1, endLine: 3 }]);
  });

  test.each([
    ["# %% %", "hash", true],
    ["x = 1 # %%", "hash", false],
    ["%% Plot", "percent", true],
    ["  // %% Plot", "slash", true],
    ["# %%", undefined, false],
  ] as const)("%j is a marker of the style %s: %s", (line, style, expected) => {
    expect(isCellMarkerLine(line, style)).toBe(expected);
  });
});
