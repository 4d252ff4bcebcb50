import { hasControls } from "../document/text";
import type { FindSegment, PdfFindMatch } from "../find/matchFindQuery";

/** A found stretch of one text item on a page. */
export interface PageMark extends FindSegment {
  /** Belongs to the hit that is gone to. */
  isCurrent: boolean;
}

/** What has to be marked on each page. */
export function marksByPage(hits: PdfFindMatch[], current: number): Map<number, PageMark[]> {
  const marks = new Map<number, PageMark[]>();
  hits.forEach(({ page, segs }, index) => {
    const onPage = marks.get(page) ?? [];
    for (const segment of segs) onPage.push({ ...segment, isCurrent: index === current });
    marks.set(page, onPage);
  });
  return marks;
}

/** A text cut at its marks. Overlapping marks after the first are left out. */
export function cutAtMarks(text: string, marks: PageMark[]): { text: string; mark?: PageMark }[] {
  const pieces: { text: string; mark?: PageMark }[] = [];
  let at = 0;
  for (const mark of marks.toSorted((a, b) => a.start - b.start)) {
    if (mark.start < at) continue;
    if (mark.start > at) pieces.push({ text: text.slice(at, mark.start) });
    pieces.push({ text: text.slice(mark.start, mark.end), mark });
    at = mark.end;
  }
  if (at < text.length) pieces.push({ text: text.slice(at) });
  return pieces;
}

/** Shows marks on the elements of a text layer, and only those, one element for each text item. */
export function markText(elements: HTMLElement[], marks: PageMark[]): void {
  const byItem = new Map<number, PageMark[]>();
  for (const mark of marks) byItem.set(mark.idx, [...(byItem.get(mark.idx) ?? []), mark]);
  elements.forEach((element, index) => {
    const here = byItem.get(index);
    const isMarked = element.dataset.marked !== undefined;
    if (!here && !isMarked) return;
    const text = element.textContent;
    element.classList.remove("pdf-find-hit", "pdf-find-current");
    delete element.dataset.marked;
    if (!here) {
      element.textContent = text;
      return;
    }
    element.dataset.marked = "";
    // Offsets count without control characters, so such a text can only be marked whole.
    if (hasControls(text)) {
      element.classList.add(here.some((mark) => mark.isCurrent) ? "pdf-find-current" : "pdf-find-hit");
      return;
    }
    element.replaceChildren(...cutAtMarks(text, here).map(pieceFor));
  });
}

function pieceFor({ text, mark }: { text: string; mark?: PageMark }): Node {
  if (!mark) return document.createTextNode(text);
  const element = document.createElement("mark");
  element.className = `pdf-find-mark ${mark.isCurrent ? "pdf-find-current" : "pdf-find-hit"}`;
  element.textContent = text;
  return element;
}
