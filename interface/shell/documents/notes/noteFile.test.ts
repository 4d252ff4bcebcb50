/*
 * Pins the exact wording of the refusal messages and the fence that previewOf chooses.
 */
import { expect, it } from "vitest";
import { notTextMessage, previewOf, tooLargeMessage } from "./noteFile";

it("says why a file is not shown as text", () => {
  expect(notTextMessage("/p/Talk.MP4", "Talk.MP4")).toBe(
    [
      "> \u26a0\ufe0f **Cannot display binary file**",
      ">",
      "> `Talk.MP4` is a binary file (mp4) and cannot be viewed as text.",
      ">",
      "> Use the file explorer to open it with the appropriate application.",
    ].join("\n"),
  );
  expect(notTextMessage("/p/notes.md", "notes.md")).toBeNull();
  // 600,000 / 1024 is 585.9, which rounds to 586.
  expect(tooLargeMessage("log.txt", 600_000)).toContain("`log.txt` is 586 KB");
});

it("shows data line by line, whatever marks it holds", () => {
  // The longest run of backticks in the text is 3, so the fence needs 4 to stay open past it.
  expect(previewOf("/p/refs.bib", "@a{b}\n```x```")).toBe("````\n@a{b}\n```x```\n````");
  expect(previewOf("/p/notes.md", "# Title")).toBe("# Title");
});
