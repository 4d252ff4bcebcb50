import { tool } from "ai";
import { stat } from "node:fs/promises";
import path from "node:path";
import { z } from "zod";
import { realPathOf } from "../../files/privateFolder";
import { writeUserFile } from "../../files/saveFile";
import { readText } from "../../files/text";
import { NOT_ALLOWED, ToolRefusal, type ToolContext } from "./context";
import { locate } from "./locate";

export function changeTools(context: ToolContext) {
  /** `shown` lets the user see what is to be written. */
  async function write(file: string, shown: string, makeText: () => Promise<string>): Promise<string> {
    // What cannot be done is not asked for.
    await makeText();
    // A link may have led elsewhere: the user allows the file that changes.
    const project = await realPathOf(context.folder);
    const name = path.relative(project, file);
    const isNew = !(await stat(file).catch(() => null));
    const question = isNew ? `Create the file ${name}?` : `Change the file ${name}?`;
    if (!(await context.mayChange(file, `${question}\n\n${shown}`))) throw new ToolRefusal(NOT_ALLOWED);
    context.tell(`Writing ${name}`);
    // The user may have gone on writing in it before answering.
    const text = await makeText();
    const finish = await context.changes.keep(context.turn, file);
    await writeUserFile(file, text, project);
    await finish();
    return `Saved ${name}.`;
  }

  return {
    write_file: tool({
      description: "Writes a whole text file of the project, new or in place of the old one.",
      inputSchema: z.object({
        path: z.string().min(1).describe("Relative to the project folder"),
        content: z.string(),
      }),
      execute: async ({ path, content }) => write(await locate(context, path), content, async () => content),
    }),

    edit_file: tool({
      description: "Replaces one passage of a text file of the project. Read the file first.",
      inputSchema: z.object({
        path: z.string().min(1).describe("Relative to the project folder"),
        find: z.string().min(1).describe("The passage exactly as it stands; it must occur only once"),
        replace: z.string(),
      }),
      async execute({ path, find, replace }) {
        const file = await locate(context, path);
        const shown = `${marked("−", find)}\n${marked("+", replace)}`;
        return write(file, shown, async () => {
          const text = await readText(file);
          if (text === null) throw new ToolRefusal(`There is no text file "${path}".`);
          return replaceOnce(text, find, replace);
        });
      },
    }),
  };
}

function marked(mark: string, text: string): string {
  return text.replace(/\n$/, "").replace(/^/gm, `${mark} `);
}

function replaceOnce(text: string, find: string, replace: string): string {
  // Models write the line breaks of most systems, whatever the file has.
  const asInFile = (part: string): string => (text.includes("\r\n") ? part.replace(/\r?\n/g, "\r\n") : part);
  const [first, ...others] = text.split(asInFile(find));
  if (others.length !== 1) {
    const count = others.length === 0 ? "does not occur" : `occurs ${others.length} times`;
    throw new ToolRefusal(`The passage ${count} in the file. Nothing was changed.`);
  }
  return `${first}${asInFile(replace)}${others[0]}`;
}
