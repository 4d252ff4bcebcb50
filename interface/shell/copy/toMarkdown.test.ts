// @vitest-environment happy-dom
import { renderToString } from "katex";
import { expect, it } from "vitest";
import { fragmentToMarkdown } from "./toMarkdown";

/**
 * Parses into a template because its content may hold bare rows and cells, which the HTML parser
 * would drop inside a div. The last two cases depend on that.
 */
function markdownOf(html: string): string {
  const template = document.createElement("template");
  template.innerHTML = html;
  return fragmentToMarkdown(template.content);
}

/**
 * The bars show both treatments of a pipe: untouched in a sentence, written as \| inside a table
 * cell.
 */
const inline = renderToString("a_i|b|");
/**
 * In display mode KaTeX wraps its output in .katex-display, the class that leads to the $$ form.
 */
const display = renderToString("\\sum x", { displayMode: true });

it.each([
  ["a formula in a sentence", `<p>With ${inline} there.</p>`, "With $a_i|b|$ there."],
  ["a display formula", `<p>One</p>${display}<p>Two</p>`, "One\n\n$$\n\\sum x\n$$\n\nTwo"],
  [
    "a formula with its source beside it",
    `<div class="math-block" data-tex=" x^2 "><b>x</b></div>`,
    "$$\nx^2\n$$",
  ],
  ["a formula without any source", `<span class="math-inline"><span class="katex-html">x</span></span>`, ""],
  ["links", `<p><a href="https://a.org">a</a> <a>b</a></p>`, "[a](https://a.org) [b]()"],
  ["list items", `<ul><li>1.one</li><li>2.   two</li><li>three</li></ul>`, "1. one\n2. two\n- three"],
  ["headings and quotes", `<h3> A </h3><blockquote><p>b</p><p>c</p></blockquote>`, "### A\n\n> b\n> \n> c"],
  [
    "code",
    `<div><button>Copy</button><pre><code>  if a:\n    b\n</code></pre></div><p><code>x</code></p>`,
    "```\n  if a:\n    b\n```\n\n`x`",
  ],
  [
    "a table",
    `<table><thead><tr><th>n</th><th>f</th></tr></thead><tbody><tr><td>1</td><td>${inline}</td></tr></tbody></table>`,
    "| n | f |\n| --- | --- |\n| 1 | $a_i\\|b\\|$ |",
  ],
  [
    "rows without their table",
    `<tr><td>1</td><td>2</td></tr><tr><td>3</td><td>4</td></tr>`,
    "| 1 | 2 |\n| 3 | 4 |",
  ],
  ["cells without their row", `<td>1</td><td>2</td>`, "| 1 | 2 |"],
])("copies %s", (_what, html, expected) => {
  // An exact comparison, so blank lines count as well: one between blocks, none at either end.
  expect(markdownOf(html)).toBe(expected);
});
