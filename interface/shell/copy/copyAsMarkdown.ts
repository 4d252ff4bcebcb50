import { FORMULAS, fragmentToMarkdown } from "./toMarkdown";

const BLOCKS = "p, h1, h2, h3, h4, h5, h6, li, pre, blockquote, div, tr, td, th";
const EDITABLE = "input, textarea, [contenteditable]:not([contenteditable='false'])";

/**
 * Lets rendered text be copied as Markdown, formulas with their source. Whoever handles a copy of its own,
 * such as a code editor, keeps it.
 */
export function installCopyAsMarkdown(): void {
  document.addEventListener("copy", (event) => {
    const selection = document.getSelection();
    if (event.defaultPrevented || !event.clipboardData || !selection || selection.isCollapsed) return;
    if (event.target instanceof Element && event.target.closest(EDITABLE)) return;
    const fragment = withWholeFormulas(selection.getRangeAt(0)).cloneContents();
    if (!fragment.querySelector(`${FORMULAS}, annotation, math, ${BLOCKS}`)) return;
    const text = fragmentToMarkdown(fragment);
    if (text === "") return;
    event.clipboardData.setData("text/plain", text);
    event.preventDefault();
  });
}

function withWholeFormulas(selected: Range): Range {
  const range = selected.cloneRange();
  const first = formulaAround(range.startContainer);
  const last = formulaAround(range.endContainer);
  if (first) range.setStartBefore(first);
  if (last) range.setEndAfter(last);
  return range;
}

/** The whole formula that a node belongs to: its outermost element, which knows how it is displayed. */
function formulaAround(node: Node): Element | null {
  const element = node instanceof Element ? node : node.parentElement;
  const found = element?.closest(FORMULAS) ?? null;
  return (found?.parentElement && formulaAround(found.parentElement)) || found;
}
