/*
 * Runs the three exports of a notebook: a PNG file, a PDF file and a PDF on the clipboard. Each
 * hands its work to one shared runner, which refuses a second export on the same canvas, publishes
 * the phase to the components and turns errors into a status message. The work draws first, then
 * saves or copies, and last tells the user the result with notes on what is missing or coarser
 * than usual. Reporting a phase is also where a stopped export ends.
 */
import { useStore } from "zustand";
import { createStore, type StoreApi } from "zustand/vanilla";
import { baseName } from "../../../bridge/rules/paths";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { pasteKeyLabel } from "../../shared/clipboard/clipboard";
import { isVisible } from "../model/visible";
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
  // Made on first request, so a component can subscribe before any export has run; the runner
  // later gets the same store. The weak map lets it go together with its canvas.
  const known = phases.get(canvas) ?? createStore<string | null>(() => null);
  phases.set(canvas, known);
  return known;
}

export function useExportPhase(): string | null {
  return useStore(phaseOf(useCanvas()));
}

const COLLAPSED = "Collapsed sections were left out.";

/** Sentences about what is not as usual, or something that stands for none. */
type Notes = (string | false | undefined)[];

/** Why there is nothing to draw. */
function nothingToExport(canvas: Canvas): string {
  return hasCollapsed(canvas)
    ? "Everything is in collapsed sections. Expand a section to export it."
    : "Nothing to export yet — add something to the page first.";
}

function hasCollapsed({ store }: Canvas): boolean {
  const { objects, layout } = store.getState();
  // Objects that are hidden themselves do not count, only those that the layout keeps from
  // showing.
  return objects.some((object) => !object.hidden && !isVisible(object, layout));
}

async function runExport(
  canvas: Canvas,
  name: string,
  otherwise: string,
  work: (setPhase: (phase: string) => void) => Promise<void>,
): Promise<void> {
  const phase = phaseOf(canvas);
  // Nothing is awaited between this check and setting the phase, so two quick clicks cannot both
  // get through.
  if (phase.getState() !== null) return;
  phase.setState("Rendering", true);
  canvas.dismiss();
  await canvas.whileBusy("export", async (signal) => {
    try {
      await work((next) => {
        // Work is not interrupted in the middle: it ends here, at the next part or page, by an
        // error that passes through the drawing code to the catch below.
        signal.throwIfAborted();
        phase.setState(next, true);
      });
    } catch (error) {
      // Once a stop was asked for, whatever error arrives is told as a stop and not as a failure.
      if (signal.aborted) return canvas.showStatus("Export stopped.");
      console.error(`[ResearchCanvas] ${name} failed:`, error);
      canvas.showStatus(messageOf(error) || otherwise);
    } finally {
      // Runs after the early returns too. A phase left standing would block every later export of
      // this canvas.
      phase.setState(null, true);
    }
  });
}

/** The selection, or the whole page without one, as one picture. */
export function exportPng(canvas: Canvas): Promise<void> {
  return runExport(canvas, "PNG export", "Export failed.", async (setPhase) => {
    const { selection, title } = canvas.store.getState();
    const chosen = new Set(selection);
    // The selection only narrows what is visible, so a selected object in a collapsed section is
    // still left out.
    const objects = visibleObjects(canvas).filter((object) => chosen.size === 0 || chosen.has(object.id));
    const box = boxAround(objects);
    if (!box) return canvas.showStatus(nothingToExport(canvas));
    const { dataUrl, scale } = await renderPageRegion(canvas, box, objects, (part, parts) =>
      setPhase(parts === 1 ? "Rendering" : `Part ${part} of ${parts}`),
    );
    const name = `${exportFileStem(title)}.png`;
    const saved = await saveExportFile(dataUrl, name, { name: "PNG Image", extensions: ["png"] });
    if (!saved) return;
    // The usual scale is 2, so half of it times 100 gives the percentage. A region of 800 × 50,000
    // is limited by its height to 65,535 / 50,000, about 1.31, and is told as 66%.
    const notes = [
      scale < 2 &&
        `It has ${Math.round(scale * 50)}% of the usual size: the page is too tall for one picture.`,
      chosen.size === 0 && hasCollapsed(canvas) && COLLAPSED,
    ];
    finish(canvas, saved, `Exported to ${saved}`, notes);
  });
}

/** The whole page as a document of A4 pages. */
export function exportPdf(canvas: Canvas): Promise<void> {
  return runExport(canvas, "PDF export", "PDF export failed.", async (setPhase) => {
    const pdf = await buildPdf(canvas, setPhase);
    // The user was already told why by `buildPdf`.
    if (!pdf) return;
    const name = `${exportFileStem(canvas.store.getState().title)}.pdf`;
    const saved = await saveExportFile(pdf.dataUrl, name, { name: "PDF Document", extensions: ["pdf"] });
    // No path means that the user closed the dialog, which needs no message.
    if (saved) finish(canvas, saved, `Exported ${countPages(pdf)} to ${saved}`, notesOn(canvas, pdf));
  });
}

/** The same document on the clipboard, to paste as a file. */
export function copyNotebookPdf(canvas: Canvas): Promise<void> {
  return runExport(canvas, "Copy as PDF", "Could not copy the PDF.", async (setPhase) => {
    const pdf = await buildPdf(canvas, setPhase);
    const copy = bridge().copyPdfToClipboard;
    if (!pdf || !copy) return;
    // The last point at which a stop takes effect; the copying itself is not given the signal.
    setPhase("Copying");
    const title = exportFileStem(canvas.store.getState().title);
    const answer = await copy({ dataUrl: pdf.dataUrl, title });
    canvas.showStatus(
      answer.success
        ? copiedPdfMessage(answer.fileName, countPages(pdf), [answer.note, ...notesOn(canvas, pdf)])
        : `Could not copy the PDF: ${answer.error || "unknown error"}`,
    );
  });
}

async function buildPdf(canvas: Canvas, setPhase: (phase: string) => void): Promise<NotebookPdf | null> {
  const pdf = await buildNotebookPdf(canvas, (page, pages) => setPhase(`Page ${page} of ${pages}`));
  if (!pdf) canvas.showStatus(nothingToExport(canvas));
  return pdf;
}

function countPages({ pages }: NotebookPdf): string {
  return pages === 1 ? "1 page" : `${pages} pages`;
}

function notesOn(canvas: Canvas, { isCut, pages }: NotebookPdf): Notes {
  // Conditions that do not hold leave `false` in the list, which the message builders filter out.
  // Pages count from 1, so their number is also that of the last page.
  return [isCut && `What lies below page ${pages} was left out.`, hasCollapsed(canvas) && COLLAPSED];
}

function copiedPdfMessage(what: string | undefined, count: string, notes: Notes): string {
  const copied = `Copied ${what || "the PDF"} (${count}).`;
  const paste = `Press ${pasteKeyLabel} in Claude, ChatGPT or the chat to attach it.`;
  return [copied, paste, ...notes].filter(Boolean).join(" ");
}

function finish({ store, showStatus }: Canvas, savedPath: string, status: string, notes: Notes): void {
  store.setState({ lastExport: { fileName: baseName(savedPath), savedPath } });
  // The status comes without a full stop and gets one only when notes follow, as in “Exported 2
  // pages to a.pdf. Collapsed sections were left out.”
  const told = notes.filter(Boolean).join(" ");
  showStatus(told ? `${status}. ${told}` : status);
}
