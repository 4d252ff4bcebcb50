import { bridge } from "../../shared/bridge/bridge";
import { readLocalFile } from "../../shared/bridge/localFile";

/**
 * The text of a notebook file. Figures make it long, so it comes as bytes, and the page gets a breath
 * between reading and parsing them.
 */
export async function readNotebook(filePath: string): Promise<string> {
  if (!bridge().readFile) throw new Error("Notebooks open in the desktop app.");
  try {
    const text = new TextDecoder("utf-8", { fatal: true }).decode(await readLocalFile(filePath));
    await new Promise((resolve) => setTimeout(resolve));
    return text;
  } catch (error) {
    throw new Error("Could not read the file.", { cause: error });
  }
}
