import { fileAddress } from "../../../bridge/rules/fileAddress";
import { baseName } from "../../../bridge/rules/paths";
import { scriptExtensions } from "../../shared/editor/languages/registry";
import type { TabKind, WorkspaceTab } from "./tabs";

interface Opening {
  kind: TabKind | "outside";
  /** Before the title. */
  mark?: string;
  /** The pane takes an address, not a path. */
  byAddress?: boolean;
}

const OPENINGS: [extensions: string, opening: Opening][] = [
  ["mp4 mov avi mkv webm", { kind: "video", byAddress: true }],
  ["mp3 wav ogg flac aac", { kind: "audio", byAddress: true }],
  ["zip tar gz rar 7z exe dll so dylib iso bin dat", { kind: "outside" }],
  ["rnb", { kind: "notebook" }],
  ["ipynb", { kind: "jupyter" }],
  ["tex", { kind: "latex" }],
  [scriptExtensions.join(" "), { kind: "code" }],
  // Where libraries declare what they hold; the way to a definition leads there.
  ["pyi", { kind: "code" }],
  ["png jpg jpeg gif webp svg bmp", { kind: "image" }],
  ["html htm", { kind: "browser", mark: "📝", byAddress: true }],
  ["pdf", { kind: "pdf" }],
  ["bib", { kind: "note", mark: "📚" }],
];

const openings = new Map(
  OPENINGS.toReversed().flatMap(([extensions, opening]) =>
    extensions.split(" ").map((extension) => [extension, opening] as const),
  ),
);

/** The tab that shows a file, or null for what only the system's file manager can show. */
export function tabForFile(file: { name: string; path: string }, page?: number): WorkspaceTab | null {
  // A name without a dot counts as its own ending: Dockerfile is code.
  const ending = baseName(file.path).split(".").at(-1)?.toLowerCase() ?? "";
  const { kind, mark, byAddress }: Opening = openings.get(ending) ?? { kind: "note" };
  if (kind === "outside") return null;
  return {
    id: file.path,
    title: mark ? `${mark} ${file.name}` : file.name,
    type: kind,
    url: byAddress ? fileAddress(file.path) : file.path,
    ...(page !== undefined && (kind === "pdf" || kind === "note") ? { page } : {}),
  };
}
