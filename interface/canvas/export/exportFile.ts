import type { FileFilter } from "../../../bridge/files";
import { bridge } from "../../shared/bridge/bridge";

/** The notebook's title as the beginning of a file name. */
export function exportFileStem(title: string): string {
  return title.replace(/[/\\?%*:|"<>]/g, "_").trim() || "notebook";
}

/**
 * Asks where to save, and saves. Answers the path, or the file's name where the browser keeps downloads;
 * null when the user changed their mind. Rejects when the file cannot be written.
 */
export async function saveExportFile(
  dataUrl: string,
  name: string,
  filter: FileFilter,
): Promise<string | null> {
  const { showSaveDialog, writeDataUrl } = bridge();
  if (showSaveDialog && writeDataUrl) {
    const filePath = await showSaveDialog({ defaultPath: name, filters: [filter] });
    if (!filePath) return null;
    const answer = await writeDataUrl({ filePath, dataUrl });
    if (!answer.success) throw new Error(answer.error || "Could not write the file.");
    return filePath;
  }
  const link = document.createElement("a");
  const blob = await (await fetch(dataUrl)).blob();
  link.href = URL.createObjectURL(blob);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
  return name;
}
