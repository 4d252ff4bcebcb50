/*
 * Checks how model replies about handwriting and sketches are turned into text or drawings, and
 * when a picture may be sent at all. The model is replaced by a stub that answers, throws or only
 * records its calls, so the tests need no network. The two readers are tested on plain reply
 * strings, the two request functions with a page and a picture.
 */
import { mkdir, mkdtemp, rm, symlink, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import path from "node:path";
import { describe, expect, it, vi } from "vitest";
import { readDrawing } from "./drawing";
import { inkToSvg, recognizeInk } from "./ink";
import { readTranscription } from "./transcription";

describe("a model's reading of handwriting", () => {
  it("becomes headings, text and formulas in their order", () => {
    // The reply comes in a code fence, which must not show up in the blocks. The NOTE line belongs
    // to the directives alone, so four blocks remain.
    const reply = "```markdown\n# Heat\nWith $a$:\n$$\n\\frac{a}{b}\n$$\n%%NOTE: plot this\nDone.\n```";
    expect(readTranscription(reply, "markdown")).toMatchObject({
      isMixed: true,
      directives: [{ text: "plot this" }],
      semanticBlocks: [
        { type: "heading", text: "Heat", level: 1 },
        { type: "text", text: "With $a$:" },
        { type: "equation", latex: "\\frac{a}{b}" },
        { type: "text", text: "Done." },
      ],
    });
  });

  // The first two rows share one reply: in auto mode a lone formula loses its dollar signs, while
  // markdown mode keeps them and calls the result mixed.
  it.each([
    ["$$E = mc^2$$", "auto", { isMixed: false, latex: "E = mc^2" }],
    ["$$E = mc^2$$", "markdown", { isMixed: true, latex: "$$E = mc^2$$" }],
    ["\\(x\\)", "math", { isMixed: false, latex: "x" }],
    [
      "\\[\\alpha\\]\nand",
      "auto",
      { isMixed: true, semanticBlocks: [{ latex: "\\alpha" }, { text: "and" }] },
    ],
  ] as const)("%j in mode %s", (reply, mode, expected) => {
    expect(readTranscription(reply, mode)).toMatchObject(expected);
  });

  it.each(["", "  \n", "ILLEGIBLE", "Illegible."])("that is %j is none", (reply) => {
    expect(readTranscription(reply, "markdown")).toBeNull();
  });
});

describe("a model's drawing", () => {
  it("loses everything that could run or load", () => {
    // Mixes what must go (an event attribute, a script, a script address, an outside picture, a
    // foreign object) with a path and a link to "#a" that must stay. One correction starts with a
    // dash, and the full stop of the other is dropped.
    const reply = `Sure!
<svg viewBox="0 0 9 9" onload="steal()"><script>steal()</script><a href="javascript:steal()"><path d="M0 0"/></a>
<image href='https://a.org/x.png'/><use href="#a"/><foreignObject><body/></foreignObject></svg>
CORRECTED: The arrow now ends at B.
- CORRECTED: One label`;
    const drawing = readDrawing(reply);
    expect(drawing?.svg).not.toMatch(/steal|a\.org|foreignObject|script/);
    expect(drawing?.svg).toContain('<path d="M0 0"/>');
    expect(drawing?.svg).toContain('<use href="#a"/>');
    expect(drawing?.corrections).toEqual(["The arrow now ends at B", "One label"]);
  });

  it("that is only words is none", () => expect(readDrawing("I cannot draw that.")).toBeNull());
});

describe("a picture of ink", () => {
  const page = { project: { id: "p", folder: "/project" } };
  const picture = "data:image/png;base64,AAAA";

  it("goes to the model without its head, and comes back as text", async () => {
    const ask = vi.fn(async () => ({ text: "So $x$", engine: "scripted" }));
    // The picture sits inside strokeData here and directly in the request in the next test; both
    // forms must work.
    const answer = await recognizeInk(page, ask, { mode: "markdown", strokeData: { imageBase64: picture } });
    expect(answer).toMatchObject({ success: true, data: { latex: "So $x$", engine: "scripted" } });
    expect(ask).toHaveBeenCalledWith(
      expect.objectContaining({ picture: { mediaType: "image/png", base64: "AAAA" } }),
    );
  });

  // An ordinary error passes its own message on, while a timeout, whose message is empty here,
  // gets a sentence of its own.
  it.each([
    ["ILLEGIBLE", "Nothing readable was found in that selection."],
    [new Error("No model is chosen."), "No model is chosen."],
    [new DOMException("", "TimeoutError"), "The model did not answer in time. Try again."],
  ])("says why there is no text: %s", async (reply, error) => {
    // A string in the table is answered and anything else is thrown, so one test covers poor
    // replies and failed calls.
    const ask = async (): Promise<{ text: string; engine: string }> => {
      if (typeof reply !== "string") throw reply;
      return { text: reply, engine: "" };
    };
    expect(await recognizeInk(page, ask, { imageBase64: picture })).toEqual({ success: false, error });
  });

  it("never leaves a notebook in the private folder, by whatever way its path leads there", async () => {
    // The folder is a real one, because a symbolic link can only be followed on disk.
    const folder = await mkdtemp(path.join(tmpdir(), "quillmar-ink-"));
    await mkdir(path.join(folder, "private"));
    await writeFile(path.join(folder, "private", "a.rnb"), "");
    await symlink(path.join(folder, "private", "a.rnb"), path.join(folder, "link.rnb"));
    const ask = vi.fn();
    // Only the first path names the private folder plainly; the second reaches it through a link,
    // the third through "..".
    for (const file of ["private/a.rnb", "link.rnb", "notes/../private/a.rnb"]) {
      // Joined by hand, since path.join would resolve the ".." before the tested code sees it.
      const filePath = `${folder}/${file}`;
      const request = { imageBase64: picture, width: 1, height: 1, filePath };
      expect(await inkToSvg({ project: { id: "p", folder } }, ask, request)).toMatchObject({
        success: false,
        error: expect.stringContaining("never sent to the assistant") as string,
      });
    }
    // An error in the answer is not enough: the refusal must come before the picture goes out.
    expect(ask).not.toHaveBeenCalled();
    await rm(folder, { recursive: true });
  });
});
