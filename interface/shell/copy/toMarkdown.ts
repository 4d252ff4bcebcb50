/** Turns rendered text back into Markdown, with the source of every formula in place of its glyphs. */

const BLOCK_FORMULA = ".katex-display, .math-block";
const INLINE_FORMULA = ".katex, .math-inline";
/**
 * Pieces from inside a KaTeX formula, which can stand in a fragment without their wrapper.
 */
const FORMULA_PARTS = ".katex-html, .katex-mathml, math";

export const FORMULAS = `${BLOCK_FORMULA}, ${INLINE_FORMULA}`;

/** The TeX of a rendered formula, or null. */
export function mathElementTex(element: Element): string | null {
  const notes = [...element.querySelectorAll("annotation")];
  // An annotation marked as TeX wins over an earlier one of another encoding.
  const source = notes.find((note) => note.getAttribute("encoding") === "application/x-tex") ?? notes[0];
  // Empty text falls through to the attributes too, which is why this is || and not ??.
  const tex = source?.textContent || element.getAttribute("data-tex") || element.getAttribute("data-math");
  return tex?.trim() || null;
}

/**
 * Picks a writer by the first element, so that loose rows and cells still become table lines, and
 * tidies last. The block writers can therefore put blank lines on both sides of their text without
 * looking at their neighbours.
 */
export function fragmentToMarkdown(fragment: ParentNode & Node): string {
  return tidy(writerOf(fragment.firstElementChild?.tagName)(fragment));
}

/** A selection inside a table arrives without the table, or even without the row. */
function writerOf(firstTag: string | undefined): (fragment: ParentNode & Node) => string {
  if (/^t[dh]$/i.test(firstTag ?? "")) return rowToMarkdown;
  return /^(thead|tbody|tfoot|tr)$/i.test(firstTag ?? "") ? rowsToMarkdown : childrenToMarkdown;
}

/** With at most one empty line between two blocks. */
function tidy(text: string): string {
  return text
    .replace(/\r\n/g, "\n")
    .replace(/\n{3,}/g, "\n\n")
    .trim();
}

export function childrenToMarkdown(node: Node): string {
  return [...node.childNodes].map(nodeToMarkdown).join("");
}

/**
 * A formula claims its element before WRITERS sees the tag, so a div with the class math-block
 * never reaches DIV. Tags without a writer give just their children, and comments give nothing.
 */
export function nodeToMarkdown(node: Node): string {
  if (node.nodeType === Node.TEXT_NODE) return node.textContent ?? "";
  if (node.nodeType !== Node.ELEMENT_NODE) return "";
  const element = node as Element;
  return (
    formulaToMarkdown(element) ?? (WRITERS[element.tagName.toUpperCase()] ?? childrenToMarkdown)(element)
  );
}

/**
 * Null means that the element is to be written like any other, while an empty string drops it. A
 * part without TeX is dropped because its glyphs are no source; a wrapper without TeX passes the
 * question on to its children.
 */
function formulaToMarkdown(element: Element): string | null {
  const isPart = element.matches(FORMULA_PARTS);
  if (!isPart && !element.matches(FORMULAS)) return null;
  const tex = mathElementTex(element);
  if (!tex) return isPart ? "" : null;
  // closest starts at the element and looks upwards, so a .katex inside .katex-display gets the
  // block form too. A part is written inline wherever it stands.
  return element.closest(BLOCK_FORMULA) && !isPart ? `\n\n$$\n${tex}\n$$\n\n` : `$${tex}$`;
}

const paragraph = (text: string): string => `\n\n${text}\n\n`;
const around =
  (mark: string) =>
  (element: Element): string =>
    mark + childrenToMarkdown(element) + mark;
const list = (element: Element): string => `\n${childrenToMarkdown(element)}\n`;

const WRITERS: Record<string, (element: Element) => string> = {
  PRE: (element) => {
    // Takes the raw text, as a CODE inside would otherwise add its own backticks. Blank lines at
    // the start and whitespace at the end go, but the first line keeps its indentation: "  if a:"
    // stays as it is.
    const text = (element.textContent ?? "").replace(/^\s*\n|\s+$/g, "");
    // A fence closes at the next one of at least its length, so text holding three backticks is
    // put between four.
    const fence = text.includes("```") ? "````" : "```";
    return paragraph(`${fence}\n${text}\n${fence}`);
  },
  CODE: (element) => `\`${element.textContent ?? ""}\``,
  // Tidied before the split, so the quote neither begins nor ends with an empty "> " line.
  BLOCKQUOTE: (element) =>
    paragraph(
      tidy(childrenToMarkdown(element))
        .split("\n")
        .map((line) => `> ${line}`)
        .join("\n"),
    ),
  P: (element) => paragraph(childrenToMarkdown(element).trim()),
  HR: () => paragraph("---"),
  BR: () => "\n",
  LI(element) {
    const text = childrenToMarkdown(element).trim();
    // An item whose text brings its own number keeps it in place of a dash: "2.   two" becomes "2.
    // two".
    return /^\d+\./.test(text) ? `\n${text.replace(/^(\d+\.)\s*/, "$1 ")}` : `\n- ${text}`;
  },
  UL: list,
  OL: list,
  STRONG: around("**"),
  B: around("**"),
  EM: around("*"),
  I: around("*"),
  A: (element) => `[${childrenToMarkdown(element)}](${element.getAttribute("href") ?? ""})`,
  DIV(element) {
    const text = childrenToMarkdown(element);
    // An empty wrapper must not leave line breaks in the middle of a text.
    return text === "" ? "" : `\n${text}\n`;
  },
  TABLE: (element) => paragraph(rowsToMarkdown(element)),
  // Controls beside the text, such as the copy button of a code block.
  BUTTON: () => "",
  ...Object.fromEntries(
    [1, 2, 3, 4, 5, 6].map((level) => [
      `H${level}`,
      (element: Element) => paragraph(`${"#".repeat(level)} ${childrenToMarkdown(element).trim()}`),
    ]),
  ),
};

function isCell(element: Element): boolean {
  return /^t[dh]$/i.test(element.tagName);
}

/**
 * Takes a table or a fragment of loose rows. A fragment is no Element, so its first row counts as
 * a head only if its cells are all th; the rows 1, 2 and 3, 4 in td cells come out without a
 * separator.
 */
function rowsToMarkdown(table: ParentNode): string {
  const rows = [...table.querySelectorAll("tr")];
  return rows
    .flatMap((row, index) => {
      const cells = [...row.children].filter(isCell);
      // A whole table has a head even where its first row is not marked as one.
      const isHead =
        index === 0 && (table instanceof Element || cells.every((cell) => /^th$/i.test(cell.tagName)));
      // One " --- |" for each cell: two cells give "| --- | --- |".
      return isHead ? [rowToMarkdown(row), `|${" --- |".repeat(cells.length)}`] : [rowToMarkdown(row)];
    })
    .join("\n");
}

/**
 * Takes a tr, or a fragment whose children are the cells themselves. A Markdown row is a single
 * line, so line breaks within a cell shrink to one space. Pipes are escaped after the cell is
 * written, so those inside formulas are covered too.
 */
function rowToMarkdown(row: ParentNode): string {
  const cells = [...row.children].filter(isCell).map((cell) =>
    childrenToMarkdown(cell)
      .trim()
      .replace(/\s*\n\s*/g, " ")
      .replaceAll("|", "\\|"),
  );
  return `| ${cells.join(" | ")} |`;
}
