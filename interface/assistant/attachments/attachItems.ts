/*
 * Turns a drop or a paste into pinned files plus a notice for the user. `itemsOf` copies files,
 * folder names and links out of the event synchronously; `attachItems` then does the slow work
 * through the bridge, and `attachNotice` words the outcome. A file with a path on disk is pinned
 * by that path, while a picture without one is first saved into the project. Problems are
 * collected as text and do not stop the remaining items.
 */
import { baseName, isPrivatePath } from "../../../bridge/rules/paths";
import { bridge, messageOf } from "../../shared/bridge/bridge";
import { draggedPicture } from "../../shared/pictures/draggedPicture";
import { contextFileOf, pathOfFileLink, type ContextFile } from "./contextFiles";

/** What was dropped on the panel or pasted into it. */
export interface Items {
  files: File[];
  /**
   * Names of those entries in `files` that are directories; `attachItems` looks them up by
   * `file.name`.
   */
  folders: ReadonlySet<string>;
  /** "file:" addresses, which count only when there are no files. */
  links: string[];
}

interface Attached {
  files: ContextFile[];
  problems: string[];
}

/** Finds the files on disk behind what was dropped or pasted, and says what stands in the way of the others. */
export async function attachItems(
  { files, folders, links }: Items,
  project: { projectId: string; projectDir: string },
  kind: "drop" | "paste",
): Promise<Attached> {
  const attached: Attached = { files: [], problems: [] };
  // Files with a path and links both go through here, so the rule for the private folder holds for
  // either way in.
  const pin = (path: string): void => {
    if (isPrivatePath(path, project.projectDir)) {
      attached.problems.push(
        `${baseName(path)} is in your private/ folder and is never sent to the assistant`,
      );
    } else {
      attached.files.push(contextFileOf(path));
    }
  };
  for (const file of files) {
    if (folders.has(file.name)) {
      attached.problems.push(`${file.name} is a folder`);
      continue;
    }
    const path = await pathOf(file);
    if (path) {
      pin(path);
    } else if (file.type.startsWith("image/")) {
      // A picture with no path, such as a copied screenshot, exists only in memory and needs a
      // saved copy before it can be pinned.
      const image = await storeImage(file, project.projectId, kind);
      if (image) attached.files.push(image);
      else attached.problems.push(`could not save ${file.name || "image"}`);
    } else {
      attached.problems.push(`${file.name || "that item"} has no file on disk`);
    }
  }
  for (const link of files.length === 0 ? links : []) {
    const path = pathOfFileLink(link);
    if (!path) continue;
    // Only a successful stat that finds no file turns a link away. If the stat fails or the bridge
    // has none, the path is pinned all the same.
    const stat = await bridge().statFile?.(path);
    if (stat?.success && !stat.isFile) attached.problems.push(`${baseName(path)} is a folder`);
    else pin(path);
  }
  return attached;
}

/** What the panel says afterwards, or null when everything went well. */
export function attachNotice({ files, problems }: Attached, kind: "drop" | "paste"): string | null {
  // With one file pinned and one folder refused this reads "Skipped: docs is a folder."; with
  // nothing pinned the same problem reads "Could not attach: docs is a folder."
  const list = problems.join(", ");
  if (files.length > 0) return problems.length > 0 ? `Skipped: ${list}.` : null;
  return problems.length > 0 ? `Could not attach: ${list}.` : `Nothing to attach in that ${kind}.`;
}

async function pathOf(file: File): Promise<string> {
  try {
    // A bridge without this method, or one that throws, gives "", which the caller takes as no
    // file on disk.
    return (await bridge().getPathForFile?.(file)) ?? "";
  } catch {
    return "";
  }
}

async function storeImage(
  file: File,
  projectId: string,
  kind: "drop" | "paste",
): Promise<ContextFile | null> {
  // "image/jpeg" gives "jpeg"; a type with nothing usable after the slash falls back to "png".
  const extension = file.type.replace(/^.*\//, "").replace(/[^A-Za-z0-9]/g, "") || "png";
  try {
    const path = await bridge().savePastedImage?.(projectId, await dataUrlOf(file), extension);
    const name = file.name || `${kind === "paste" ? "Pasted" : "Dropped"} Image.${extension}`;
    return path ? { name, path, type: "image" } : null;
  } catch (error) {
    console.error(`[ChatPanel] failed to save dropped image: ${messageOf(error)}`);
    return null;
  }
}

/**
 * Wraps the reader's events in a promise, so that a failed read rejects and lands in the catch of
 * `storeImage`.
 */
function dataUrlOf(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(new Error("The picture could not be read."));
    reader.readAsDataURL(file);
  });
}

/** The items of a drop or a paste. They can only be read while their event is handled. */
export function itemsOf(data: DataTransfer): Items {
  const files: File[] = [];
  const folders = new Set<string>();
  for (const item of data.items) {
    const file = item.kind === "file" ? item.getAsFile() : null;
    if (!file) continue;
    files.push(file);
    if (item.webkitGetAsEntry()?.isDirectory) folders.add(file.name);
  }
  const picture = draggedPicture();
  // A picture dragged within the app counts as a file, so `attachItems` then ignores the links of
  // the same drop.
  if (picture) files.push(picture);
  const texts = `${data.getData("text/uri-list")}\n${data.getData("text/plain")}`;
  // The explorer's own files come with an "app-file:" address.
  const lines = texts.split("\n").map((line) => line.trim().replace(/^app-(?=file:)/, ""));
  const links = lines.filter((line) => line.startsWith("file:"));
  // The same address may stand in both the URI list and the plain text; the set keeps it from
  // being pinned twice.
  return { files, folders, links: [...new Set(links)] };
}
