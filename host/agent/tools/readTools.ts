/*
 * Lets the model list, search and read the project without changing it. Paths that the model gives
 * pass through `locate` before the disk is read; a search starts from the project's own tree
 * instead and puts its folders and links to the same test. What cannot be done is thrown as a
 * `ToolRefusal` worded for the model. Fixed limits keep the answers short, and a long file is read
 * in parts, each ending with a note from which the next call can go on.
 */
import { tool } from "ai";
import { lstat, readdir, stat } from "node:fs/promises";
import path from "node:path";
import { z } from "zod";
import { extensionOf, isPrivateRelativePath, relativeTo } from "../../../bridge/rules/paths";
import { pdfText } from "../../files/pdfText";
import { readText } from "../../files/text";
import { filesOf, isLeftOut, readTree } from "../../files/tree";
import { ToolRefusal, type ToolContext } from "./context";
import { locate } from "./locate";

const MOST_CHARACTERS = 60_000;
const MOST_ENTRIES = 400;
const MOST_MATCHES = 60;
const SEARCHED_AT_ONCE = 64;
/**
 * 2 × 1,048,576 = 2,097,152, given to `readText` for searched files; `read_file` sets no such
 * limit.
 */
const LARGEST_SEARCHED = 2 << 20;

export function readTools(context: ToolContext) {
  return {
    list_folder: tool({
      description: "Lists a folder of the project.",
      inputSchema: z.object({
        folder: z.string().describe('Relative to the project folder; "." for the project itself'),
      }),
      async execute({ folder }) {
        const place = await locate(context, folder);
        // Both sides are real paths, so "sub/.." or a link back to the project also counts as the
        // root. Private names are hidden only there, because the rule takes paths relative to the
        // project.
        const isRoot = place === (await locate(context, "."));
        const entries = await readdir(place, { withFileTypes: true }).catch(() => {
          throw new ToolRefusal(`There is no folder "${folder}".`);
        });
        const shown = entries
          .filter(({ name }) => !isLeftOut(name) && !(isRoot && isPrivateRelativePath(name)))
          .map((entry) => (entry.isDirectory() ? `${entry.name}/` : entry.name))
          .toSorted();
        // With 450 names, 400 are shown and "… and 50 more" follows; at 400 or fewer the number is
        // not positive and the line is left out.
        const more = shown.length - MOST_ENTRIES;
        return (
          [...shown.slice(0, MOST_ENTRIES), ...(more > 0 ? [`… and ${more} more`] : [])].join("\n") ||
          "It is empty."
        );
      },
    }),

    search_project: tool({
      description:
        "Finds files of the project whose name or text contains a phrase, in any case. Text inside PDFs is not searched.",
      inputSchema: z.object({ phrase: z.string().min(2) }),
      async execute({ phrase }) {
        context.tell(`Searching for "${phrase}"`);
        // `matchesIn` lowers only the text it looks through, so the phrase has to arrive in lower
        // case.
        return (await search(context, phrase.toLowerCase())).join("\n") || "Nothing was found.";
      },
    }),

    read_file: tool({
      description:
        "Reads a text file of the project, or the text of a PDF. Long files come in parts: ask for the next line.",
      inputSchema: z.object({
        path: z.string().describe("Relative to the project folder"),
        from_line: z.number().int().min(1).optional(),
      }),
      async execute({ path: given, from_line: from = 1 }) {
        context.tell(`Reading ${given}`);
        const file = await locate(context, given);
        const about = await stat(file).catch(() => null);
        if (!about) throw new ToolRefusal(`There is no file "${given}".`);
        if (about.isDirectory()) throw new ToolRefusal(`"${given}" is a folder. Use list_folder.`);
        return partOf(await textOf(file, given), from);
      },
    }),
  };
}

async function textOf(file: string, given: string): Promise<string> {
  // This is the real path, so a link is judged by the extension of the file it leads to.
  if (extensionOf(file) === "pdf") {
    const { text, error } = await pdfText(file);
    if (text === undefined) throw new ToolRefusal(error ?? "This PDF could not be read.");
    return text.trim() === "" ? "This PDF has no text; its pages are pictures." : text;
  }
  const text = await readText(file);
  if (text === null) throw new ToolRefusal(`"${given}" is not a text file.`);
  return text;
}

function partOf(text: string, from: number): string {
  const lines = text.split("\n");
  let end = from - 1;
  let length = 0;
  // The first line is taken whatever its length, or a very long one would give an empty part each
  // time. The final slice then shortens it.
  while (end < lines.length && (length === 0 || length + lines[end]!.length < MOST_CHARACTERS)) {
    length += lines[end]!.length + 1;
    end += 1;
  }
  const part = lines
    .slice(from - 1, end)
    .join("\n")
    .slice(0, MOST_CHARACTERS);
  // The lengths are compared because a single line that was cut also reaches the last line, and
  // must not pass for the whole text.
  if (from === 1 && end === lines.length && part.length === text.length) return part;
  return `${part}\n\n[Lines ${from} to ${end} of ${lines.length}.]`;
}

async function search(context: ToolContext, phrase: string): Promise<string[]> {
  const { folder, signal } = context;
  const found: string[] = [];
  // Dropping a private node at the top takes everything below it along, so not even the file names
  // in it can match.
  const tree = (await readTree(folder)).filter((node) => !isPrivateRelativePath(node.name));
  const files = [...filesOf(tree)].map((node) => node.path);
  // One reader serves the whole search, so that what it learns about a folder holds for later
  // batches too.
  const read = searchedText(context);
  for (let at = 0; at < files.length && !signal.aborted; at += SEARCHED_AT_ONCE) {
    const some = files.slice(at, at + SEARCHED_AT_ONCE);
    const texts = await Promise.all(some.map(read));
    for (const [index, file] of some.entries()) {
      // A file that may not or cannot be read counts as empty text, so its name can still match.
      // Looking texts up by index keeps the order of the tree.
      found.push(...matchesIn(relativeTo(folder, file) ?? file, texts[index] ?? "", phrase));
      if (found.length >= MOST_MATCHES) return found.slice(0, MOST_MATCHES);
    }
  }
  return found;
}

function matchesIn(name: string, text: string, phrase: string): string[] {
  const found = path.basename(name).toLowerCase().includes(phrase) ? [name] : [];
  if (!text.toLowerCase().includes(phrase)) return found;
  for (const [index, line] of text.split("\n").entries()) {
    // Only the first match of a line is reported, with up to 80 characters before it and 160 from
    // its start: a match at 200 shows 120 to 360, one at 30 shows 0 to 190.
    const at = line.toLowerCase().indexOf(phrase);
    if (at >= 0) found.push(`${name}:${index + 1}: ${line.slice(Math.max(0, at - 80), at + 160).trim()}`);
  }
  return found;
}

/** Reads files as far as they may be read. Those of one folder may all be, except links, which lead elsewhere. */
function searchedText(context: ToolContext): (file: string) => Promise<string | null> {
  const mayRead = (place: string): Promise<boolean> =>
    locate(context, place).then(
      () => true,
      () => false,
    );
  const folders = new Map<string, Promise<boolean>>();
  return async (file) => {
    const folder = path.dirname(file);
    // The promise is stored before anything is awaited, so files of one folder that are read at
    // the same time share a single check.
    const isOpen = folders.get(folder) ?? mayRead(folder);
    folders.set(folder, isOpen);
    if (!(await isOpen)) return null;
    // `stat` would follow a link and describe its target, and the test for links below would never
    // hold.
    const about = await lstat(file).catch(() => null);
    if (!about || (about.isSymbolicLink() && !(await mayRead(file)))) return null;
    return readText(file, LARGEST_SEARCHED);
  };
}
