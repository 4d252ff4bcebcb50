/*
 * Puts one PDF on the screen: a toolbar, the scrolled column of pages and the messages over it. A
 * `ReadingView`, kept for the life of the component, owns scroll place and zoom and works on the
 * scroller element; its state comes back through `useSyncExternalStore`, so a scroll renders this
 * component only when a value in that state changes. `usePdf` opens the document into the view,
 * `useFind` searches the index that `usePdf` gives, and the hits return to the view as marks. The
 * handlers turn keys, copying and double clicks into calls on these.
 */
import { Undo2 } from "lucide-react";
import { useEffect, useRef, useState, useSyncExternalStore, type ReactNode } from "react";
import { baseName } from "../../../bridge/rules/paths";
import { messageOf } from "../../shared/bridge/bridge";
import { copyText } from "../../shared/clipboard/clipboard";
import { Button, classNames } from "../../shared/controls";
import { useFind } from "../find/useFind";
import type { PdfFindMatch } from "../find/matchFindQuery";
import { marksByPage } from "../pages/findMarks";
import { steadySelection } from "../pages/steadySelection";
import { saveBytes } from "./download";
import "./pdf.css";
import { startTyping } from "./FindBar";
import { ReadingView } from "./ReadingView";
import { selectedText, selectPages } from "./selectedText";
import { Toolbar } from "./Toolbar";
import { usePdf } from "./usePdf";
import { ViewerMessages } from "./ViewerMessages";
import { zoomForKey } from "../pages/zoom";
import { installZoomGestures } from "./zoomGestures";

export { prepareNextDocument } from "./nextDocument";

/**
 * Where a double click fell, with the zoom divided out: on a page 612 units wide that is drawn 918
 * pixels wide the scale is 1.5, so a press 300 pixels from its left edge has x 200. Pages count
 * from 1.
 */
export interface PagePress {
  page: number;
  /** In page units: PDF points from the page's top left corner. */
  x: number;
  y: number;
  /** The word under the pointer, or "". */
  word: string;
}

export interface PdfViewerProps {
  /** A file path or a web address. */
  filePath?: string | null;
  className?: string;
  /** The page to show first; a later change goes to the new page. */
  initialPage?: number | null;
  /** Any change reads the file again and stays at the same place. */
  reloadKey?: unknown;
  /** Controls for the end of the toolbar. */
  toolbarExtra?: ReactNode;
  title?: string | null;
  onPageDoubleClick?(press: PagePress): void;
}

/**
 * Space is not among them, because on a focused button it presses that button.
 */
const SCROLL_KEYS = new Set(["PageUp", "PageDown", "ArrowUp", "ArrowDown", "Home", "End"]);

/** One PDF as a continuous column of pages. */
export default function PdfViewer({
  filePath,
  className,
  initialPage,
  reloadKey,
  toolbarExtra,
  title,
  onPageDoubleClick,
}: PdfViewerProps) {
  // Held in state so that its identity never changes between renders: the effects here and in
  // `usePdf` depend on it, and another view would mean attaching and opening again.
  const [view] = useState(() => new ReadingView());
  const reading = useSyncExternalStore(view.subscribe, view.getState);
  // The effects in `usePdf` run before the one below that attaches the scroller. `show` does
  // nothing without a scroller, but opening is asynchronous, so the scroller is there by the time
  // it is called.
  const pdf = usePdf(view, filePath, reloadKey, initialPage);
  const findField = useRef<HTMLInputElement>(null);
  const scroller = useRef<HTMLDivElement>(null);

  const find = useFind({
    index: pdf.index,
    pageCount: reading.pageCount,
    currentPage: () => view.getState().currentPage,
    goTo: (hit) => goToHit(hit),
  });
  const { hits, currentHit } = find;
  useEffect(() => view.mark(marksByPage(hits, currentHit)), [view, hits, currentHit]);

  useEffect(() => {
    const element = scroller.current;
    if (!element) return;
    // Each entry is a function that ends what it started, and the cleanup calls them all.
    const endings = [
      view.attach(element),
      steadySelection(element),
      installZoomGestures(element, {
        zoom: () => view.getState().zoom,
        // A function and not the element itself, because every document shown brings its own pages
        // element while this effect runs once per view.
        pages: () => view.pagesElement(),
        holdAt: (at) => view.holdAt(at),
      }),
    ];
    return () => endings.forEach((end) => end());
  }, [view]);

  function goToHit({ page, segs }: PdfFindMatch): void {
    // `idx` picks the text item in which the hit begins. Without the page's text or that item, the
    // view still goes to the right page.
    const item = pdf.index?.knownText(page)?.items[segs[0]?.idx ?? 0];
    // The spot is the item's top left corner and the width is that of the whole item, in page
    // units: x0 100 and x1 160 give 60, which the view counts as 90 pixels at zoom 1.5.
    if (item) view.centre({ page, x: item.x0, y: item.top }, item.x1 - item.x0);
    else view.goToPage(page);
  }

  /** From here the keys scroll. */
  function focusPages(): void {
    // Without `preventScroll` the browser could also scroll to bring the element into sight.
    scroller.current?.focus({ preventScroll: true });
  }

  // The find bar is taken out of the toolbar when the search closes. Had its field kept the focus,
  // the keys would no longer reach `onKeyDown`.
  function closeFind(): void {
    find.close();
    focusPages();
  }

  // Taking the focus also blurs the page box, whose blur handler empties it, so that its
  // placeholder shows the current page again.
  function goToTypedPage(page: number | null): void {
    if (page !== null) view.goToPage(page);
    focusPages();
  }

  async function download(): Promise<void> {
    try {
      const bytes = await pdf.readBytes();
      // Null means that no document is open, and then nothing is saved.
      if (bytes) saveBytes(bytes, filePath ?? "");
    } catch (error) {
      pdf.setError(messageOf(error) || "Could not download the PDF.");
    }
  }

  // Handled keys run on to `preventDefault`, which keeps the browser's own find, zoom and
  // select-all away. Scroll keys return before it, since there the browser's action is wanted, and
  // other keys are left alone.
  function onKeyDown(event: React.KeyboardEvent): void {
    // Inside a field Ctrl+A and Escape are not taken over here; Ctrl+F and the zoom keys work
    // there too.
    const isField =
      event.target instanceof Element && event.target.closest("input, textarea, [contenteditable=true]");
    const pages = view.pagesElement();
    const hasControl = event.ctrlKey || event.metaKey;
    const zoom = hasControl ? zoomForKey(event.key, reading.zoom) : null;
    if (hasControl && event.key.toLowerCase() === "f") {
      find.open();
      startTyping(findField.current);
    } else if (zoom !== null) view.setZoom(zoom);
    else if (hasControl && event.key.toLowerCase() === "a" && !isField && pages) selectPages(pages);
    else if (event.key === "Escape" && !isField && find.isOpen) closeFind();
    else if (event.altKey && event.key === "ArrowLeft" && reading.backTo !== null) view.goBack();
    else if (SCROLL_KEYS.has(event.key) && event.target instanceof HTMLButtonElement) {
      // The browser scrolls what has the focus after this: the pages, also when a button was pressed before.
      return focusPages();
    } else return;
    event.preventDefault();
  }

  function onCopy(event: React.ClipboardEvent): void {
    const selection = window.getSelection();
    const pages = view.pagesElement();
    const { index } = pdf;
    // Leaving before `preventDefault` lets the browser copy in its own way.
    if (!selection || selection.isCollapsed || !pages || !index) return;
    const range = selection.getRangeAt(0);
    // A function, so that the text is put together only when the index is ready. An unread page
    // would yield an empty text and drop out of the copy without notice.
    const text = (): string => selectedText(range, pages, reading.pageCount, index);
    event.preventDefault();
    event.stopPropagation();
    // The event's clipboard data can be written only while the event is handled. When pages are
    // still unread, the text has to go through `copyText` afterwards.
    if (index.isComplete()) event.clipboardData.setData("text/plain", text());
    else void index.readAll().then(() => copyText(text()));
  }

  function onDoubleClick(event: React.MouseEvent): void {
    // Without a handler, or outside a page, the word that the browser selected stays selected.
    const point = onPageDoubleClick && view.pointUnder(event);
    if (!point) return;
    const selection = window.getSelection();
    // The browser has selected the word by the time this event comes, so it is read here before
    // the selection is removed.
    const word = selection?.toString().trim() ?? "";
    selection?.removeAllRanges();
    onPageDoubleClick({ ...point, word });
  }

  // `||` lets an empty title fall through to the file name, as a missing one does.
  const name = title || baseName(filePath ?? "") || "PDF";
  return (
    <div
      tabIndex={-1}
      onKeyDown={onKeyDown}
      className={classNames("flex h-full min-h-0 flex-col bg-desk outline-none", className)}
    >
      <Toolbar
        reading={reading}
        labels={pdf.labels}
        find={find}
        findField={findField}
        onCloseFind={closeFind}
        onGo={goToTypedPage}
        onPrepare={(page) => view.prepare(page)}
        onZoom={(zoom) => view.setZoom(zoom)}
        onDownload={() => void download()}
        extra={toolbarExtra}
      />
      <div className="relative min-h-0 flex-1">
        <div
          ref={scroller}
          tabIndex={0}
          role="region"
          aria-label={`Pages of ${name}`}
          onDoubleClick={onDoubleClick}
          onCopy={onCopy}
          className="pdf-scroller absolute inset-0 overflow-auto -outline-offset-2"
        />
        <ViewerMessages
          isLoading={pdf.isLoading}
          error={pdf.error}
          isOpen={reading.pageCount > 0}
          onDismiss={() => pdf.setError("")}
        />
        {reading.backTo !== null && (
          <Button
            icon={Undo2}
            className="absolute bottom-4 left-4 shadow-md"
            data-tip="Alt+Left"
            onClick={() => view.goBack()}
          >
            Back to page {reading.backTo}
          </Button>
        )}
      </div>
    </div>
  );
}
