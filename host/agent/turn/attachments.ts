import type { UserContent } from "ai";
import { readFile, stat } from "node:fs/promises";
import type { TurnAttachment } from "../../../bridge/assistant";
import { extensionOf, privateNotice } from "../../../bridge/rules/paths";
import { pdfText } from "../../files/pdfText";
import { isPrivateFile } from "../../files/privateFolder";
import { readText } from "../../files/text";

type Part = Exclude<UserContent, string>[number];

const MEGABYTE = 1 << 20;
const LARGEST_FILE = 8 * MEGABYTE;
const LARGEST_TOGETHER = 12 * MEGABYTE;
const LARGEST_TEXT = 400 * 1024;

const PICTURES: Record<string, string> = {
  png: "image/png",
  jpg: "image/jpeg",
  jpeg: "image/jpeg",
  gif: "image/gif",
  webp: "image/webp",
  heic: "image/heic",
  heif: "image/heif",
};

/**
 * A message's files as the model gets them. A file that cannot travel is named with the reason, so that
 * the model can say so; one that is gone is left out.
 */
export async function attachmentParts(
  attachments: readonly TurnAttachment[],
  projectFolder: string,
  readsPdfs: boolean,
): Promise<Part[]> {
  const parts: Part[] = [];
  let room = LARGEST_TOGETHER;
  for (const attachment of attachments) {
    const { path, name } = attachment;
    const about = await stat(path).catch(() => null);
    if (!about) continue;
    const most = attachment.mode === "text" ? LARGEST_TEXT : Math.min(LARGEST_FILE, room);
    if (await isPrivateFile(path, projectFolder)) {
      parts.push(note(privateNotice(path)));
    } else if (about.size > most) {
      parts.push(note(`${name} is too large to be sent. Ask the user for a smaller copy or a part of it.`));
    } else {
      if (attachment.mode === "inline") room -= about.size;
      parts.push(await partOf(attachment, readsPdfs));
    }
  }
  return parts;
}

async function partOf({ path, name, mode }: TurnAttachment, readsPdfs: boolean): Promise<Part> {
  const extension = extensionOf(path);
  const mediaType = PICTURES[extension];
  if (mode === "inline" && mediaType) return { type: "image", image: await readFile(path), mediaType };
  if (extension === "pdf") {
    if (readsPdfs) {
      return { type: "file", data: await readFile(path), mediaType: "application/pdf", filename: name };
    }
    const { text, error } = await pdfText(path);
    return note(text === undefined ? `${name}: ${error}` : `The text of ${name}:\n${text}`);
  }
  const text = await readText(path);
  return note(text === null ? `${name} cannot be read as text.` : `The file ${name}:\n${text}`);
}

function note(text: string): Part {
  return { type: "text", text };
}
