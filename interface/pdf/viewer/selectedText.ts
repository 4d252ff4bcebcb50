import type { PdfDocumentIndex } from "../document/documentIndex";
import { pagePlainText } from "../document/text";

/**
 * The selected text of a document, without the look that the browser would copy along. Pages far from the
 * view have no text on the screen: theirs comes from the index. `pages` is the element that holds them all.
 */
export function selectedText(
  range: Range,
  pages: HTMLElement,
  pageCount: number,
  index: Pick<PdfDocumentIndex, "knownText">,
): string {
  const boxes = [...pages.querySelectorAll<HTMLElement>(".pdf-page")].filter((box) =>
    range.intersectsNode(box),
  );
  const isWhole = !pages.contains(range.startContainer) && !pages.contains(range.endContainer);
  const first = isWhole ? 1 : numberOf(boxes.at(0));
  const last = isWhole ? pageCount : numberOf(boxes.at(-1));
  const texts: string[] = [];
  for (let page = first; page <= last; page += 1) {
    const layer =
      page === first || page === last
        ? boxes.find((box) => numberOf(box) === page)?.querySelector(".textLayer")
        : null;
    texts.push(layer ? textWithin(range, layer) : pagePlainText(index.knownText(page)?.items ?? []));
  }
  return texts.filter((text) => text !== "").join("\n");
}

/** Selects every page, those too that are not on the screen. */
export function selectPages(pages: HTMLElement): void {
  const range = document.createRange();
  range.selectNode(pages);
  const selection = window.getSelection();
  selection?.removeAllRanges();
  selection?.addRange(range);
}

function numberOf(box: HTMLElement | undefined): number {
  return Number(box?.dataset.pageNumber ?? 0);
}

function textWithin(range: Range, layer: Element): string {
  const part = document.createRange();
  part.selectNodeContents(layer);
  if (part.comparePoint(range.endContainer, range.endOffset) === 0) {
    part.setEnd(range.endContainer, range.endOffset);
  }
  if (part.comparePoint(range.startContainer, range.startOffset) === 0) {
    part.setStart(range.startContainer, range.startOffset);
  }
  const content = part.cloneContents();
  for (const lineEnd of content.querySelectorAll("br")) lineEnd.replaceWith("\n");
  return content.textContent.trim();
}
