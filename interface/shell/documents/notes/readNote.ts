/*
 * Decides what a note's file holds, with the cheapest test first: its name, then its size on the
 * disk, then the text itself. Each refusal comes back as a NoteFile value with words to show.
 */
import { bridge } from "../../../shared/bridge/bridge";
import { LONGEST_NOTE, MOST_BYTES, notTextMessage, tooLargeMessage, type NoteFile } from "./noteFile";

/** Reads a note's file, and only a file that can be shown and written again as text. */
export async function readNote(path: string, title: string): Promise<NoteFile> {
  const notText = notTextMessage(path, title);
  if (notText) return { kind: "other", message: notText };
  const about = await bridge().statFile?.(path);
  // Without an answer about the size the read goes ahead, and the length test below still holds.
  if (about?.success && about.size > MOST_BYTES) {
    return { kind: "other", message: tooLargeMessage(title, about.size) };
  }
  const text = (await bridge().readFile?.(path)) ?? null;
  if (text === null) return problemOf(title, about?.success === false);
  // This limit counts characters: 1,900,000 bytes of plain ASCII pass the 2,000,000 byte limit
  // above and are refused here.
  if (text.length > LONGEST_NOTE) return { kind: "other", message: tooLargeMessage(title, text.length) };
  return { kind: "text", text };
}

function problemOf(title: string, isGone: boolean): NoteFile {
  return isGone
    ? {
        kind: "problem",
        title: `${title} is not there`,
        reason:
          "It was moved, renamed or deleted, or its disk is not connected. It appears here when it is back.",
      }
    : {
        kind: "problem",
        title: `${title} cannot be read as text`,
        reason: "It is not UTF-8 text, or you may not read it. Quillmar leaves it as it is.",
      };
}
