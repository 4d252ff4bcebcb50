import { readFile, stat } from "node:fs/promises";

const LARGEST_TEXT = 64 << 20;
const decoder = new TextDecoder("utf-8", { fatal: true, ignoreBOM: true });

/** A file's text, or null for bytes that would not come back whole when the text is written again. */
export async function readText(file: string, largest = LARGEST_TEXT): Promise<string | null> {
  try {
    const about = await stat(file);
    if (!about.isFile() || about.size > largest) return null;
    const bytes = await readFile(file);
    if (bytes.includes(0)) return null;
    return decoder.decode(bytes);
  } catch {
    return null;
  }
}
