/*
 * Serves the file operations of one window: listing, reading, searching, saving, moving and
 * watching. Paths from the page pass through `at`, and the actual work is done by the helpers
 * imported here. Many operations run inside `attempt`, which turns an error into an answer with a
 * sentence for the user; others reject or answer with an empty value. Saves into the open project
 * carry its folder along, so that a project that has gone is not made anew. The only state kept
 * between calls is the window's current watcher.
 */
import { readdir, readFile, realpath, stat } from "node:fs/promises";
import { homedir } from "node:os";
import path from "node:path";
import type { FilesBridge, FolderListing } from "../../bridge/files";
import { safeFileName } from "../../bridge/rules/fileNames";
import { packTree } from "../../bridge/rules/packedTree";
import { relativeTo } from "../../bridge/rules/paths";
import type { Family, Page } from "../family";
import { JsonText } from "../jsonText";
import { attempt, reasonOf } from "../sentence";
import { openDocument, openFile, reveal } from "../system/programs";
import { discard, makeFolder, moveWithoutReplacing, nameRefusal } from "./change";
import { writeNewFile } from "./newFile";
import { pdfText } from "./pdfText";
import { refuseInGoneProject, saveFile, writeUserFile } from "./saveFile";
import { searchFiles } from "./search";
import { readText } from "./text";
import { filesOf, readTree } from "./tree";
import { watchTree } from "./watch";
import { writeWhole } from "./writeWhole";

/** The user's files. Paths are absolute; relative ones are read from the project folder. */
export const filesFamily: Family<FilesBridge> = {
  listeners: ["onFsChanged"],
  open(page) {
    // Looks up the project on each call, so one opened later counts from then on. An absolute path
    // passes through with its place unchanged.
    const at = (file: string): string => path.resolve(page.project?.folder ?? homedir(), file);
    const save = (file: string, content: string | Uint8Array): Promise<{ success: true }> =>
      writeUserFile(file, content, page.project?.folder);
    let stopWatching: (() => void) | null = null;
    // Reads the variable when the window leaves, so it stops whichever watcher is current by then.
    page.onLeave(() => stopWatching?.());

    return {
      async readDirectory(folder) {
        // A folder that cannot be read appears as an empty tree, not as an error.
        const nodes = await readTree(at(folder)).catch(() => []);
        return new JsonText(JSON.stringify(packTree(at(folder), nodes)));
      },
      listFolder: (folder) => attempt("This folder could not be opened", () => listFolder(folder)),
      listRecursiveFiles: (folder) =>
        attempt("The files could not be listed", async () => {
          const root = at(folder);
          const files = [...filesOf(await readTree(root))].map(
            (file) => relativeTo(root, file.path) ?? file.name,
          );
          return { success: true as const, files };
        }),
      async searchProjectFiles({ project_dir, query, limit }) {
        return attempt("The files could not be searched", async () => {
          const root = at(project_dir);
          return { success: true as const, ...searchFiles(await readTree(root), root, query, limit) };
        });
      },

      readFile: (file) => readText(at(file)),
      async readFileAsBase64(file) {
        try {
          return await readFile(at(file), "base64");
        } catch (error) {
          // There is no `attempt` here: the caller gets a rejection that names the file, with the
          // original error as its cause.
          throw new Error(`${path.basename(file)} could not be read: ${reasonOf(error)}`, { cause: error });
        }
      },
      extractMarkdown: (file) => pdfText(at(file)),
      async fileExists(file) {
        // Folders count as existing too, and any failure of `stat` counts as absent.
        return (await stat(at(file)).catch(() => null)) !== null;
      },
      statFile: (file) =>
        attempt(`${path.basename(file)} could not be found`, async () => {
          const about = await stat(at(file));
          return { success: true as const, mtime: about.mtimeMs, size: about.size, isFile: about.isFile() };
        }),

      writeFile: (file, text) => saveFile(at(file), text, page.project?.folder),
      writeDataUrl: ({ filePath, dataUrl }) =>
        attempt(`${path.basename(filePath)} could not be saved`, () => save(at(filePath), bytesOf(dataUrl))),
      async writeFileBase64(file, base64) {
        await save(at(file), Buffer.from(base64, "base64"));
      },
      async saveFileData(_projectId, fileName, text) {
        const project = projectFolder(page);
        const folder = path.join(project, "ai_workspace", "exports");
        // `basename` drops any folders from the given name, and `keepAs` looks for a free one, so
        // an earlier export is not replaced.
        return keepAs(folder, safeFileName(path.basename(fileName), "export"), text, project);
      },
      async savePastedImage(_projectId, dataUrl, extension) {
        // "svg+xml" becomes "svgxml" here and "svg" below; an extension with no letters or digits
        // becomes "png".
        const ending = extension.replace(/[^a-z0-9]/gi, "").slice(0, 8) || "png";
        // The "x" is there only for `dirname` to cut off. Pictures pasted in the same millisecond
        // share a folder and get numbered names.
        const folder = path.dirname(page.home.path("uploads", `pasted-${Date.now().toString(36)}`, "x"));
        return keepAs(folder, `Pasted picture.${ending === "svgxml" ? "svg" : ending}`, bytesOf(dataUrl));
      },

      createFolder: (parent, name) =>
        attempt("The folder could not be made", async () => {
          // Checked before joining, since ".." or a slash would lead out of the parent folder.
          const refusal = nameRefusal(name);
          if (refusal) throw new Error(refusal);
          const folder = path.join(at(parent), name);
          await refuseInGoneProject(folder, page.project?.folder);
          // A folder that is already there also counts as success; a file of that name does not.
          await makeFolder(folder);
          return { success: true as const, path: folder };
        }),
      renameItem: (file, newName) =>
        attempt(`${path.basename(file)} could not be renamed`, async () => {
          const refusal = nameRefusal(newName);
          if (refusal) throw new Error(refusal);
          const target = path.join(path.dirname(at(file)), newName);
          await moveWithoutReplacing(at(file), target);
          return { success: true as const, path: target };
        }),
      moveItem: (file, folder) =>
        attempt(`${path.basename(file)} could not be moved`, async () => {
          const target = path.join(at(folder), path.basename(file));
          await moveWithoutReplacing(at(file), target);
          return { success: true as const, path: target };
        }),
      deleteItem: (file) =>
        attempt(`${path.basename(file)} could not be deleted`, async () => {
          // `discard` looks the file up first, so a missing one is reported as an error and not as
          // deleted.
          await discard(at(file));
          return { success: true as const };
        }),

      watchDirectory: (folder) =>
        attempt("Changes in the folder cannot be followed", async () => {
          // Resolved before the old watcher is stopped: when the new folder is missing, this
          // rejects and the old one keeps running.
          const root = await realpath(at(folder));
          stopWatching?.();
          stopWatching = watchTree(
            root,
            (changes) => {
              // Without a list of names the page gets an empty object, which tells it only that
              // something changed.
              if (!changes) return page.emit("onFsChanged", "change", {});
              for (const filename of changes) {
                page.emit("onFsChanged", "change", { filename, path: path.join(at(folder), filename) });
              }
            },
            () => page.home.log.write("files", "The system allows no more watched folders."),
          );
          return { success: true as const };
        }),

      revealInExplorer: (file) => reveal(at(file)),
      openFile: (file) => openFile(at(file)),
      openLocalPath: (file) => openDocument(at(file)),
    };
  },
};

function projectFolder(page: Page): string {
  if (!page.project) throw new Error("Open a project first.");
  return page.project.folder;
}

/** Answers where the file is. */
function keepAs(
  folder: string,
  name: string,
  content: string | Uint8Array,
  projectFolder?: string,
): Promise<string> {
  const write = async (file: string): Promise<string> => {
    // `file` is the free name that `writeNewFile` settled on, possibly with a number, so the
    // caller must use the answer and not the name it asked for.
    await writeWhole(file, content);
    return file;
  };
  return writeNewFile(folder, name, write, projectFolder);
}

function bytesOf(dataUrl: string): Uint8Array {
  // The first group tells whether the rest is base64; the `s` flag lets the data contain line
  // breaks. "data:text/plain,a%20b" has no such mark, so it is percent-decoded to the three bytes
  // of "a b".
  const match = /^data:[^,]*?(;base64)?,(.*)$/s.exec(dataUrl);
  if (!match) throw new Error("this is no picture");
  return match[1] ? Buffer.from(match[2] ?? "", "base64") : Buffer.from(decodeURIComponent(match[2] ?? ""));
}

async function listFolder(given: string): Promise<{ success: true } & FolderListing> {
  // Only a "~" that stands alone or before a slash means the home folder: "~/notes" is expanded,
  // "~old" is a name inside it. Unlike `at`, this ignores the project.
  const folder = path.resolve(homedir(), given.replace(/^~(?=$|[/\\])/, homedir()));
  const entries = await Promise.all(
    (await readdir(folder, { withFileTypes: true }))
      .filter((entry) => !entry.name.startsWith("."))
      .map(async (entry) => {
        const full = path.join(folder, entry.name);
        // A link's own entry does not say that it leads to a folder, so its target is looked up. A
        // broken link is listed as a file.
        const isFolder =
          entry.isDirectory() ||
          (entry.isSymbolicLink() && ((await stat(full).catch(() => null))?.isDirectory() ?? false));
        return { name: entry.name, path: full, type: isFolder ? ("folder" as const) : ("file" as const) };
      }),
  );
  const order = new Intl.Collator("en", { numeric: true, sensitivity: "base" });
  entries.sort((a, b) => (a.type === b.type ? order.compare(a.name, b.name) : a.type === "folder" ? -1 : 1));
  const parent = path.dirname(folder);
  // At the root, `dirname` returns the same path, and null says that there is nothing above.
  return { success: true, path: folder, parent: parent === folder ? null : parent, entries };
}
