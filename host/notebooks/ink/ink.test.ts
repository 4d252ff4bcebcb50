import { describe, expect, it } from "vitest";
import { readDrawing } from "./drawing";
import { readTranscription } from "./transcription";

describe("a model's reading of handwriting", () => {
  it("becomes headings, text and formulas in their order", () => {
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
