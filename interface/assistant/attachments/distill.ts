import { extensionOf } from "../../../bridge/rules/paths";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { planTravel, type ContextFile, type Travel } from "./contextFiles";

const LONGEST = 200_000;
const CUT_NOTE = "\n\n... [TRUNCATED at ~50k tokens — full document available via search tools]";
/** Their bytes are no text, whatever reading them as one may give. */
const SPREADSHEETS = new Set(["xlsx", "xls", "ods"]);

interface FileStamp {
  size: number;
  mtime: number;
}

async function stampOf(path: string): Promise<FileStamp | null> {
  const stat = await bridge()
    .statFile?.(path)
    .catch(() => null);
  return stat?.success ? { size: stat.size, mtime: stat.mtime } : null;
}

/** Says how the pinned files travel, and keeps the texts of those that are distilled. */
export class Distiller {
  /** By path, with the state of the file that the text came from. */
  private readonly texts = new Map<string, { stamp: string; text: Promise<string> }>();

  async plan(files: readonly ContextFile[]): Promise<Map<string, Travel>> {
    const sized = files.map(async (file) => ({ ...file, size: (await stampOf(file.path))?.size ?? null }));
    return planTravel(await Promise.all(sized));
  }

  /** What the instructions say of the files that do not travel themselves. */
  async textFor(files: readonly ContextFile[], plan: Map<string, Travel>): Promise<string> {
    const distilled = files.filter((file) => plan.get(file.path) === "distill");
    if (distilled.length === 0) return "";
    const texts = await Promise.all(distilled.map((file) => this.distill(file)));
    return `Detailed context from attached files:\n\n${texts.join("")}`;
  }

  /** Reads ahead what the next message will need. */
  async prepare(files: readonly ContextFile[]): Promise<void> {
    await this.textFor(files, await this.plan(files));
  }

  private async distill(file: ContextFile): Promise<string> {
    const stamp = JSON.stringify(await stampOf(file.path));
    const known = this.texts.get(file.path);
    if (known?.stamp === stamp) return known.text;
    const text = sectionOf(file);
    this.texts.set(file.path, { stamp, text });
    // Nothing is kept of a file that gave nothing: it is tried again.
    if ((await text) === "") this.texts.delete(file.path);
    return text;
  }
}

async function sectionOf({ name, path, type }: ContextFile): Promise<string> {
  const section = (kind: string, text: string): string => `--- FILE: ${name} (${kind}) ---\n${text}\n\n`;
  if (type === "image") {
    return section(
      "Image",
      `[Too large to send to the vision model. Ask the user for a smaller copy, or read it from disk at ${path}.]`,
    );
  }
  if (SPREADSHEETS.has(extensionOf(path))) {
    return section("Spreadsheet", "[This file cannot be read as text. Ask the user for a CSV export.]");
  }
  try {
    if (type !== "pdf") {
      const text = await bridge().readFile?.(path);
      return text ? section("Content", cut(text)) : "";
    }
    const { text = "", error } = (await bridge().extractMarkdown?.(path)) ?? {};
    if (error) return `--- FILE: ${name} (PDF — extraction failed: ${error}) ---\n\n`;
    return section("PDF — full text", cut(text));
  } catch (error) {
    console.error(`[Chat] Distillation error for ${name}: ${messageOf(error)}`);
    return "";
  }
}

function cut(text: string): string {
  return text.length > LONGEST ? text.slice(0, LONGEST) + CUT_NOTE : text;
}
