import { defaultSize } from "../../model/objects";
import type { Canvas } from "../../state/canvas";
import { cellsIn } from "../table/tableContent";
import { insertBlock } from "./insertBlock";
import { isMeantForPage } from "./meantForPage";

const LONG = 300;
const WIDE = 620;

/** Makes a block of what was copied in another program: a table of a spreadsheet's cells, a text of the rest. */
export function listenForText(canvas: Canvas): () => void {
  const paste = (event: ClipboardEvent): void => {
    const text = event.clipboardData?.getData("text/plain") ?? "";
    if (event.defaultPrevented || text.trim() === "" || !isMeantForPage(canvas, event)) return;
    const rows = cellsIn(text);
    // Spreadsheets add a picture of the cells. Other programs add a picture's address or name to the picture.
    if (!rows && event.clipboardData?.files.length) return;
    event.preventDefault();
    const type = rows ? "table" : "paragraph";
    const size = defaultSize(type);
    insertBlock(canvas, {
      type,
      content: rows ? { rows, hasHeader: true } : { text: text.trimEnd() },
      ...size,
      width: text.length > LONG ? Math.max(WIDE, size.width) : size.width,
    });
  };
  window.addEventListener("paste", paste);
  return () => window.removeEventListener("paste", paste);
}
