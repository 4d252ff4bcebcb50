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
/** Characters of a PDF's text. */
const LONGEST_TEXT = 200_000;

const PICTURES: Record<string, string> = {
  png: "image/png",
  jpg: "image/jpeg",
  jpeg: "image/jpeg",
  gif: "image/gif",
  webp: "image/webp",
  heic: "image/heic",
  heif: "image/heif",
};

/** The model that gets the conversation. */
export interface Receiver {
  projectFolder: string;
  hasTools: boolean;
  /** Whether a file of this type can be sent as it is. */
  reads(mediaType: string): boolean;
  /** Whether this file was refused before; it would be refused with every later question too. */
  hasRefused(path: string): boolean;
}

/**
 * A message's files as the model gets them. A file that cannot travel is named with the reason, so that
 * the model can say so; one that is gone is left out.
 */
export async function attachmentParts(
  attachments: readonly TurnAttachment[],
  receiver: Receiver,
): Promise<Part[]> {
  const parts: Part[] = [];
  let room = LARGEST_TOGETHER;
  for (const attachment of attachments) {
    const { path, name } = attachment;
    const about = await stat(path).catch(() => null);
    if (!about) continue;
    const most = attachment.mode === "text" ? LARGEST_TEXT : Math.min(LARGEST_FILE, room);
    if (await isPrivateFile(path, receiver.projectFolder)) {
      parts.push(note(privateNotice(path)));
    } else if (about.size > most) {
      parts.push(note(`${name} is too large to be sent. Ask the user for a smaller copy or a part of it.`));
    } else if (receiver.hasRefused(path)) {
      parts.push(note(`${name} is left out, because you could not read it. Say so if it is asked about.`));
    } else {
      if (attachment.mode === "inline") room -= about.size;
      parts.push(await partOf(attachment, receiver));
    }
  }
  return parts;
}

async function partOf({ path, name, mode }: TurnAttachment, { reads }: Receiver): Promise<Part> {
  const extension = extensionOf(path);
  const mediaType = PICTURES[extension];
  if (mode === "inline" && mediaType) {
    return reads(mediaType)
      ? { type: "image", image: await readFile(path), mediaType }
      : note(`${name} is a kind of picture that you cannot read. Ask the user for a JPEG or PNG.`);
  }
  if (extension === "pdf") {
    if (reads("application/pdf")) {
      return { type: "file", data: await readFile(path), mediaType: "application/pdf", filename: name };
    }
    const { text, error } = await pdfText(path);
    if (text === undefined) return note(`${name}: ${error}`);
    const rest = text.length > LONGEST_TEXT ? "\n\n[The rest can be read with read_file.]" : "";
    return note(`The text of ${name}:\n${text.slice(0, LONGEST_TEXT)}${rest}`);
  }
  const text = await readText(path);
  return note(text === null ? `${name} cannot be read as text.` : `The file ${name}:\n${text}`);
}

function note(text: string): Part {
  return { type: "text", text };
}
