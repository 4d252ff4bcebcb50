/*
 * Hands files, folders and addresses to other programs on the user's desktop. The exported
 * functions choose a program for the platform, mostly through `findProgram`, and end in `start`,
 * which launches it and lets go of it. Expected failures, such as a missing file or program, come
 * back as an `Outcome` with a text for the user. Files are looked up before the launch, because
 * nothing that goes wrong after it is reported back.
 */
import { spawn } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { stat } from "node:fs/promises";
import path from "node:path";
import { pathToFileURL } from "node:url";
import { extensionOf } from "../../bridge/rules/paths";
import type { Outcome } from "../../bridge/outcome";

/** The full path of the first of these programs on PATH, or null. */
export function findProgram(names: string[]): string | null {
  // Empty entries are dropped, since joining one with a name would point into the current folder.
  const folders = (process.env.PATH ?? "").split(path.delimiter).filter(Boolean);
  // Names count before folders: `code` in the last folder of PATH still wins over `codium` in the
  // first.
  for (const name of names) {
    for (const folder of folders) {
      const file = path.join(folder, process.platform === "win32" ? `${name}.exe` : name);
      try {
        accessSync(file, constants.X_OK);
        return file;
      } catch {
        // Not in this folder.
      }
    }
  }
  return null;
}

const OPENERS: Partial<Record<NodeJS.Platform, string[]>> = {
  darwin: ["open"],
  win32: ["explorer"],
};

/** Starts a program that goes on by itself. */
function start(program: string, values: string[]): Promise<Outcome> {
  return new Promise((resolve) => {
    // Detached and without shared streams, so the program can outlive the host.
    const child = spawn(program, values, { detached: true, stdio: "ignore" });
    child.once("error", (error) =>
      resolve({ success: false, error: `${path.basename(program)} did not start: ${error.message}` }),
    );
    // Success means only that the program started. `unref` then keeps it from holding the host's
    // event loop open.
    child.once("spawn", () => {
      child.unref();
      resolve({ success: true });
    });
  });
}

function openWithSystem(target: string): Promise<Outcome> {
  const opener = findProgram(OPENERS[process.platform] ?? ["xdg-open", "gio"]);
  if (!opener) {
    return Promise.resolve({
      success: false,
      error:
        "This system has no program that opens files for others. On Debian, install it with: apt install xdg-utils",
    });
  }
  // `gio` is a collection of commands and needs `open` before the target; the other openers take
  // the target alone.
  return start(opener, path.basename(opener) === "gio" ? ["open", target] : [target]);
}

async function mustExist(file: string): Promise<Outcome> {
  return (await stat(file).catch(() => null))
    ? { success: true }
    : { success: false, error: `${path.basename(file)} is not there any more.` };
}

export async function openFile(file: string): Promise<Outcome> {
  const there = await mustExist(file);
  return there.success ? openWithSystem(file) : there;
}

/**
 * Compared with what `extensionOf` returns, so new entries must keep the form used here: lower
 * case, without a dot.
 */
const DOCUMENTS = new Set(
  "pdf txt md tex bib csv tsv json png jpg jpeg gif webp bmp svg tiff mp3 wav ogg flac m4a mp4 webm mov doc docx odt xls xlsx ods ppt pptx odp rtf epub djvu".split(
    " ",
  ),
);

/** For paths that a model wrote: shows documents and folders, and never starts a program or script. */
export async function openDocument(file: string): Promise<Outcome> {
  const about = await stat(file).catch(() => null);
  if (!about) return { success: false, error: `${path.basename(file)} is not there any more.` };
  if (about.isDirectory() || DOCUMENTS.has(extensionOf(file))) return openWithSystem(file);
  // A file whose extension is not listed, such as `sh` or `html`, is shown in its folder and not
  // opened.
  return reveal(file);
}

/** Shows a file in the file manager, selected where the system can. */
export async function reveal(file: string): Promise<Outcome> {
  const there = await mustExist(file);
  if (!there.success) return there;
  if (process.platform === "darwin") return start("open", ["-R", file]);
  if (process.platform === "win32") return start("explorer", [`/select,${file}`]);
  const bus = findProgram(["dbus-send"]);
  // Selecting a file takes both the tool and a session bus; lacking either, the steps below open a
  // folder without a selection.
  if (bus && process.env.DBUS_SESSION_BUS_ADDRESS) {
    return start(bus, [
      "--session",
      "--dest=org.freedesktop.FileManager1",
      "--type=method_call",
      "/org/freedesktop/FileManager1",
      "org.freedesktop.FileManager1.ShowItems",
      `array:string:${pathToFileURL(file).href}`,
      "string:",
    ]);
  }
  // A folder is opened itself, while for a file the folder around it is opened.
  const isFolder = (await stat(file)).isDirectory();
  return openWithSystem(isFolder ? file : path.dirname(file));
}

export function openAddress(url: string): Promise<Outcome> {
  return openWithSystem(url);
}

export function openInEditor(folder: string): Promise<Outcome> {
  const editor = findProgram(["code", "codium", "code-oss"]);
  return editor
    ? start(editor, [folder])
    : Promise.resolve({
        success: false,
        error: 'No external code editor was found. Install one that offers the command "code".',
      });
}
