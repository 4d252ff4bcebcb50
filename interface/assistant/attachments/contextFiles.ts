import { baseName, extensionOf } from "../../../bridge/rules/paths";

/** A file pinned to the next messages. */
export interface ContextFile {
  name: string;
  path: string;
  type: "pdf" | "image" | "data" | "text";
}

const TYPES: Record<string, ContextFile["type"]> = {
  pdf: "pdf",
  ...Object.fromEntries(["png", "jpg", "jpeg", "gif", "webp", "heic", "heif"].map((name) => [name, "image"])),
  ...Object.fromEntries(["csv", "json", "xlsx"].map((name) => [name, "data"])),
};

export function contextFileOf(path: string): ContextFile {
  return { name: baseName(path), path, type: TYPES[extensionOf(path)] ?? "text" };
}

/** How a pinned file reaches the model: whole, as its text, or as extracted text in the instructions. */
export type Travel = "inline" | "text" | "distill";

const KIB = 1024;
const LARGEST_INLINE = 8 * KIB * KIB;
const INLINE_BUDGET = 12 * KIB * KIB;
const LARGEST_TEXT = 400 * KIB;
const TEXT_EXTENSIONS = new Set(
  "md markdown txt tex bib cls sty py js ts tsx jsx json yaml yml toml r m jl c h cpp hpp java sh html css sql".split(
    " ",
  ),
);

/** Files whose size is not known are distilled. */
export function planTravel(files: readonly (ContextFile & { size: number | null })[]): Map<string, Travel> {
  let budget = INLINE_BUDGET;
  const plan = new Map<string, Travel>();
  for (const { path, type, size } of files) {
    let travel: Travel = "distill";
    if (size !== null && (type === "image" || type === "pdf") && size <= Math.min(LARGEST_INLINE, budget)) {
      budget -= size;
      travel = "inline";
    } else if (
      size !== null &&
      type === "text" &&
      size <= LARGEST_TEXT &&
      TEXT_EXTENSIONS.has(extensionOf(path))
    ) {
      travel = "text";
    }
    plan.set(path, travel);
  }
  return plan;
}

/** The path that a "file:" link names, or null. */
export function pathOfFileLink(link: string): string | null {
  if (!URL.canParse(link)) return null;
  const url = new URL(link);
  if (url.protocol !== "file:") return null;
  const path = decodeURIComponent(url.pathname);
  return url.host ? `\\\\${url.host}${path.replaceAll("/", "\\")}` : path.replace(/^\/(?=[A-Za-z]:)/, "");
}
