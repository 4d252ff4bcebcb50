import { useStore } from "zustand";
import { createStore, type StoreApi } from "zustand/vanilla";
import { baseName } from "../../../bridge/rules/paths";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { pasteKeyLabel } from "../../shared/clipboard/clipboard";
import { useCanvas, type Canvas } from "../state/canvas";
import { exportFileStem, saveExportFile } from "./exportFile";
import {
  boxAround,
  buildNotebookPdf,
  renderPageRegion,
  visibleObjects,
  type NotebookPdf,
} from "./pagePictures";

/** What an export is doing; null while none runs. One runs at a time. */
const phases = new WeakMap<Canvas, StoreApi<string | null>>();

function phaseOf(canvas: Canvas): StoreApi<string | null> {
  const known = phases.get(canvas) ?? createStore<string | null>(() => null);
  phases.set(canvas, known);
  return known;
}

export function useExportPhase(): string | null {
  return useStore(phaseOf(useCanvas()));
}

const NOTHING = "Nothing to export yet — add something to the page first.";

async function runExport(
  canvas: Canvas,
  name: string,
  otherwise: string,
  work: (setPhase: (phase: string) => void) => Promise<void>,
): Promise<void> {
  const phase = phaseOf(canvas);
  if (phase.getState() !== null) return;
  phase.setState("Rendering", true);
  canvas.dismiss();
  await canvas.whileBusy("export", async (signal) => {
    try {
      await work((next) => {
        signal.throwIfAborted();
        phase.setState(next, true);
      });
    } catch (error) {
      if (signal.aborted) return canvas.showStatus("Export stopped.");
      console.error(`[ResearchCanvas] ${name} failed:`, error);
      canvas.showStatus(messageOf(error) || otherwise);
    } finally {
      phase.setState(null, true);
    }
  });
}

/** The selection, or the whole page without one, as one picture. */
export function exportPng(canvas: Canvas): Promise<void> {
  return runExport(canvas, "PNG export", "Export failed.", async () => {
    const { selection, title } = canvas.store.getState();
    const chosen = new Set(selection);
    const objects = visibleObjects(canvas).filter((object) => chosen.size === 0 || chosen.has(object.id));
    const box = boxAround(objects);
    if (!box) return canvas.showStatus(NOTHING);
    const { dataUrl, scale } = await renderPageRegion(canvas, box, objects);
    const name = `${exportFileStem(title)}.png`;
    const saved = await saveExportFile(dataUrl, name, { name: "PNG Image", extensions: ["png"] });
    if (!saved) return;
    const note =
      scale < 2
        ? `, at ${Math.round(scale * 50)}% of the usual size: the page is too tall for one picture`
        : "";
    finish(canvas, saved, `Exported to ${saved}${note}`);
  });
}

/** The whole page as a document of A4 pages. */
export function exportPdf(canvas: Canvas): Promise<void> {
  return runExport(canvas, "PDF export", "PDF export failed.", async (setPhase) => {
    const pdf = await buildPdf(canvas, setPhase);
    if (!pdf) return;
    const name = `${exportFileStem(canvas.store.getState().title)}.pdf`;
    const saved = await saveExportFile(pdf.dataUrl, name, { name: "PDF Document", extensions: ["pdf"] });
    if (saved) finish(canvas, saved, `Exported ${countPages(pdf)} to ${saved}${cutNote(pdf)}`);
  });
}

/** The same document on the clipboard, to paste as a file. */
export function copyNotebookPdf(canvas: Canvas): Promise<void> {
  return runExport(canvas, "Copy as PDF", "Could not copy the PDF.", async (setPhase) => {
    const pdf = await buildPdf(canvas, setPhase);
    const copy = bridge().copyPdfToClipboard;
    if (!pdf || !copy) return;
    setPhase("Copying");
    const title = exportFileStem(canvas.store.getState().title);
    const answer = await copy({ dataUrl: pdf.dataUrl, title });
    canvas.showStatus(
      answer.success
        ? copiedPdfMessage(answer.fileName, countPages(pdf), answer.note) + cutNote(pdf)
        : `Could not copy the PDF: ${answer.error || "unknown error"}`,
    );
  });
}

async function buildPdf(canvas: Canvas, setPhase: (phase: string) => void): Promise<NotebookPdf | null> {
  const pdf = await buildNotebookPdf(canvas, (page, pages) => setPhase(`Page ${page} of ${pages}`));
  if (!pdf) canvas.showStatus(NOTHING);
  return pdf;
}

function countPages({ pages }: NotebookPdf): string {
  return pages === 1 ? "1 page" : `${pages} pages`;
}

function cutNote({ isCut, pages }: NotebookPdf): string {
  return isCut ? `. What lies below page ${pages} was left out` : "";
}

export function copiedPdfMessage(what?: string, count?: string, note?: string): string {
  const subject = `${what || "the PDF"}${count ? ` (${count})` : ""}`;
  return (
    `Copied ${subject}. Press ${pasteKeyLabel} in Claude, ChatGPT or the chat to attach it.` +
    (note ? ` ${note}` : "")
  );
}

function finish({ store, showStatus }: Canvas, savedPath: string, status: string): void {
  store.setState({ lastExport: { fileName: baseName(savedPath), savedPath } });
  showStatus(status);
}
