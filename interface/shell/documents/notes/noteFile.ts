import { extensionOf } from "../../../../bridge/rules/paths";

/** What a note's file turned out to hold. */
export type NoteFile =
  | { kind: "text"; text: string }
  /** Not for this pane; `message` is Markdown that says why. Such a file is never written. */
  | { kind: "other"; message: string }
  | { kind: "problem"; title: string; reason: string };

const NOT_TEXT = new Set(
  "mp4 mov avi mkv webm mp3 wav ogg flac aac zip tar gz rar 7z exe dll so dylib iso bin dat pdf".split(" "),
);

/** The most characters that a note may have. */
export const LONGEST_NOTE = 500_000;

/** A file with more bytes than this is too long whatever its letters are. */
export const MOST_BYTES = LONGEST_NOTE * 4;

/** Why a file of this name is not read at all, or null. */
export function notTextMessage(path: string, title: string): string | null {
  const extension = extensionOf(path);
  if (!NOT_TEXT.has(extension)) return null;
  return quoted(
    "**Cannot display binary file**",
    `\`${title}\` is a binary file (${extension}) and cannot be viewed as text.`,
    "Use the file explorer to open it with the appropriate application.",
  );
}

export function tooLargeMessage(title: string, size: number): string {
  return quoted(
    "**File too large to display**",
    `\`${title}\` is ${Math.round(size / 1024)} KB and would freeze the editor.`,
    "Use an external editor for large files.",
  );
}

function quoted(heading: string, about: string, advice: string): string {
  return [`> \u26a0\ufe0f ${heading}`, ">", `> ${about}`, ">", `> ${advice}`].join("\n");
}

const DATA = new Set(["bib", "csv", "tsv", "log", "css", "ini", "cfg", "conf", "xml"]);

/** What the preview shows of a text. Data keeps its lines: read as Markdown it would run together. */
export function previewOf(path: string, text: string): string {
  if (!DATA.has(extensionOf(path)) || text === "") return text;
  const longest = Math.max(2, ...[...text.matchAll(/`+/g)].map((run) => run[0].length));
  const fence = "`".repeat(longest + 1);
  return `${fence}\n${text}\n${fence}`;
}
