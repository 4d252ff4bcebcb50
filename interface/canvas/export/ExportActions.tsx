/*
 * Offers the notebook as PNG or PDF, and as a copied PDF where the bridge can do that, and shows
 * the last export in its folder. The work is done by the export functions, which get the canvas.
 * The export phase steers the bar: while it is not null, Copy is disabled, Export shows the phase
 * as its label, and a stop button ends the work under the name "export". The saved path comes back
 * through lastExport in the canvas state.
 */
import { ChevronDown, Copy, FileText, FolderOpen, ImageIcon, Share, CircleStop } from "lucide-react";
import { bridge } from "../../shared/bridge/bridge";
import { pasteKeyLabel } from "../../shared/clipboard/clipboard";
import { Button, IconButton } from "../../shared/controls";
import { Menu, type MenuEntry } from "../../shared/menus";
import { useCanvas, useCanvasState } from "../state/canvas";
import { copyNotebookPdf, exportPdf, exportPng, useExportPhase } from "./exports";

/** The top bar's "Copy" and "Export" buttons with their menus. */
export function ExportActions() {
  const canvas = useCanvas();
  const phase = useExportPhase();
  // Only the number is read here, for the label and the hint of the PNG entry; exportPng is given
  // the canvas and not the selection.
  const selected = useCanvasState((state) => state.selection.length);
  // Without this bridge function both the Copy button and its menu entry are left out, since the
  // entries below then turn into false.
  const canCopy = bridge().copyPdfToClipboard !== undefined;
  // Shared by the button and the menu entry, so both start the same copy.
  const copy = (): void => void copyNotebookPdf(canvas);
  const entries: MenuEntry[] = [
    {
      label: selected > 0 ? "PNG — selection" : "PNG — whole page",
      about:
        selected > 0
          ? `${selected} block${selected === 1 ? "" : "s"}, one image`
          : "One image, however tall the page is",
      icon: ImageIcon,
      onSelect: () => void exportPng(canvas),
    },
    {
      label: "PDF",
      about: "Paginated onto A4, cut between blocks",
      icon: FileText,
      onSelect: () => void exportPdf(canvas),
    },
    canCopy && "divider",
    canCopy && {
      label: "Copy as PDF",
      about: "Split onto A4 pages, to paste into Claude, ChatGPT or the chat",
      icon: Copy,
      onSelect: copy,
    },
  ];
  return (
    <>
      {canCopy && (
        <Button
          small
          look="quiet"
          icon={Copy}
          disabled={phase !== null}
          data-tip={`Copy this notebook as a PDF file. Then ${pasteKeyLabel} in Claude, ChatGPT or the chat attaches it`}
          onClick={copy}
        >
          Copy
        </Button>
      )}
      {phase !== null && (
        <IconButton small icon={CircleStop} label="Stop exporting" onClick={() => canvas.stop("export")} />
      )}
      <Menu entries={entries} align="end">
        <Button small look="quiet" icon={Share} busy={phase !== null} data-tip="Export this notebook">
          {phase === null ? <span className="@max-[53rem]:sr-only">Export</span> : `${phase}…`}
          {phase === null && <ChevronDown size={14} aria-hidden />}
        </Button>
      </Menu>
    </>
  );
}

/** The status line's button for what was exported last. */
export function ShareLastExport() {
  const { showStatus } = useCanvas();
  const lastExport = useCanvasState((state) => state.lastExport);
  const reveal = bridge().revealInExplorer;
  const path = lastExport?.savedPath;
  // Needs both a saved path and a bridge that can show folders; an export without a path gets no
  // button.
  if (!path || !reveal) return null;
  return (
    <Button
      small
      look="quiet"
      icon={FolderOpen}
      data-tip={`Show in folder ${lastExport.fileName}`}
      onClick={() =>
        void reveal(path).then((answer) => {
          // Success needs no message because the folder opens; only a failure goes to the status
          // line.
          if (!answer.success) showStatus(answer.error);
        })
      }
    >
      Show in folder
    </Button>
  );
}
