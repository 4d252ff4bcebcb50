/*
 * Draws the row above the pages: search, page box, zoom, download and whatever the caller adds at
 * the end. It keeps no state of its own. The values come from `reading` and `find`, and presses go
 * back through the callbacks or `find.open`, after which the owner renders it with the new values.
 */
import { Download, Search, ZoomIn, ZoomOut } from "lucide-react";
import type { ReactNode, RefObject } from "react";
import { Button, IconButton } from "../../shared/controls";
import type { PageLabels } from "../document/pageLabels";
import type { Find } from "../find/useFind";
import { FIRST_ZOOM, ZOOM_STEP } from "../pages/zoom";
import { FindBar } from "./FindBar";
import { PageBox } from "./PageBox";
import type { ReadingState } from "./ReadingView";

interface ToolbarProps {
  reading: ReadingState;
  labels: PageLabels;
  find: Find;
  /**
   * Held by the owner, whose Ctrl+F handler has to reach the field inside the find bar.
   */
  findField: RefObject<HTMLInputElement | null>;
  /**
   * Separate from `find.close`, because the owner also moves the focus to the pages.
   */
  onCloseFind(): void;
  onGo(page: number | null): void;
  onPrepare(page: number): void;
  /**
   * Takes the wanted zoom as it was added up; the view passes it through `zoomNear` before use.
   */
  onZoom(zoom: number): void;
  onDownload(): void;
  extra: ReactNode;
}

/**
 * `on` gathers every prop not named here, which are the handlers. A new prop that is not a handler
 * has to be named, or it ends up among them.
 */
export function Toolbar({ reading, labels, find, findField, extra, ...on }: ToolbarProps) {
  // A `pageCount` of 0 hides the page box and disables the download, while zooming still works.
  // The label is rounded but the steps are not: at 1.254 it reads 125%, and the buttons count from
  // 1.254.
  const { pageCount, currentPage, zoom } = reading;
  return (
    <div
      role="toolbar"
      aria-label="PDF"
      className="@container flex h-10 shrink-0 items-center gap-1 overflow-x-auto border-b border-hairline bg-paper px-2"
    >
      {find.isOpen ? (
        <FindBar find={find} field={findField} onClose={on.onCloseFind} />
      ) : (
        <IconButton icon={Search} label="Find in document (Ctrl+F)" onClick={find.open} />
      )}
      <div className="flex-1" />
      {pageCount > 0 && (
        <>
          <PageBox {...{ currentPage, pageCount, labels }} onGo={on.onGo} onPrepare={on.onPrepare} />
          <Separator />
        </>
      )}
      <IconButton icon={ZoomOut} label="Zoom out" onClick={() => on.onZoom(zoom - ZOOM_STEP)} />
      <Button
        look="quiet"
        small
        data-tip="Reset zoom"
        className="w-12 tabular-nums"
        onClick={() => on.onZoom(FIRST_ZOOM)}
      >
        {Math.round(zoom * 100)}%
      </Button>
      <IconButton icon={ZoomIn} label="Zoom in" onClick={() => on.onZoom(zoom + ZOOM_STEP)} />
      <Separator />
      <IconButton icon={Download} label="Download PDF" disabled={pageCount === 0} onClick={on.onDownload} />
      {extra && (
        <>
          <Separator />
          {extra}
        </>
      )}
    </div>
  );
}

function Separator() {
  return <span className="mx-1 h-5 w-px shrink-0 bg-hairline" aria-hidden />;
}
