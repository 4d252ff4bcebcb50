import { bridge } from "../bridge/bridge";

/** Answers whether the text reached the clipboard. */
export async function copyText(text: string): Promise<boolean> {
  const copy = bridge().copyToClipboard;
  if (copy) {
    try {
      if ((await copy(text)) !== false) return true;
    } catch {
      // The page's own clipboard takes over.
    }
  }
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return false;
  }
}

const platform = typeof navigator === "undefined" ? "" : navigator.platform || navigator.userAgent;

/** The paste key of this system, for texts. */
export const pasteKeyLabel = /Mac|iPhone|iPad/.test(platform) ? "⌘V" : "Ctrl+V";

/** Puts a PDF on the clipboard as a file. */
export async function copyPdfFile(path: string): Promise<{ ok: boolean; error?: string }> {
  const copy = bridge().copyPdfToClipboard;
  if (!copy) return { ok: false, error: "copying a file is available in the desktop app only" };
  const answer = await copy({ filePath: path });
  if (answer.success) return { ok: true };
  return { ok: false, error: answer.missing ? "the PDF does not exist yet" : answer.error };
}
