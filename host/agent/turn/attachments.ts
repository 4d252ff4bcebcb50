import type { UserContent } from "ai";
import { readFile, stat } from "node:fs/promises";
import type { TurnAttachment } from "../../../bridge/assistant";
import { extensionOf, privateNotice } from "../../../bridge/rules/paths";
import { pdfText } from "../../files/pdfText";
import { isPrivateFile } from "../../files/privateFolder";
import { readText } from "../../files/text";

export type Part = Exclude<UserContent, string>[number];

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
  /** How large a file of this type may be that is sent as it is, in bytes; 0 when the model reads none. */
  largest(mediaType: string): number;
  /** Whether this file was refused before; it would be refused with every later question too. */
  hasRefused(path: string): Promise<boolean>;
}

/**
 * The files of a conversation as the model gets them, by path. Each travels once, however often it was
 * attached, and when they are too many, the oldest stay behind. A file that cannot travel is named with the
 * reason, so that the model can say so; one that is gone is left out.
 */
export async function filesFor(
  attachments: readonly TurnAttachment[],
  receiver: Receiver,
): Promise<Map<string, Part>> {
  const parts = new Map<string, Part>();
  let room = LARGEST_TOGETHER;
  for (const attachment of attachments.toReversed()) {
    const { path, name, mode } = attachment;
    const about = parts.has(path) ? null : await stat(path).catch(() => null);
    if (!about) continue;
    const { size } = about;
    if (await isPrivateFile(path, receiver.projectFolder)) {
      parts.set(path, note(privateNotice(path)));
    } else if (size > (mode === "text" ? LARGEST_TEXT : LARGEST_FILE)) {
      parts.set(path, tooLarge(name));
    } else if (size > room) {
      parts.set(path, note(`${name} has no room beside the newer files. Say so if it is asked about.`));
    } else if (await receiver.hasRefused(path)) {
      parts.set(
        path,
        note(`${name} is left out, because you could not read it. Say so if it is asked about.`),
      );
    } else {
      room -= size;
      parts.set(path, await partOf(attachment, size, receiver));
    }
  }
  return parts;
}

async function partOf(
  { path, name, mode }: TurnAttachment,
  size: number,
  { largest }: Receiver,
): Promise<Part> {
  const extension = extensionOf(path);
  const mediaType = PICTURES[extension];
  if (mode === "inline" && mediaType) {
    const most = largest(mediaType);
    if (most === 0) {
      return note(`${name} is a kind of picture that you cannot read. Ask the user for a JPEG or PNG.`);
    }
    return size > most ? tooLarge(name) : { type: "image", image: await readFile(path), mediaType };
  }
  if (extension === "pdf") {
    if (size <= largest("application/pdf")) {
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

function tooLarge(name: string): Part {
  return note(`${name} is too large to be sent. Ask the user for a smaller copy or a part of it.`);
}

export function note(text: string): Part {
  return { type: "text", text };
}
