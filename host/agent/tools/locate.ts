import path from "node:path";
import { privateNotice } from "../../../bridge/rules/paths";
import { isPrivateFile, realPathOf } from "../../files/privateFolder";
import { ToolRefusal, type ToolContext } from "./context";

/**
 * The real place of a path that a model gave. Refuses what lies outside the project, in its private
 * folder or in Quillmar's own, where the keys are, also when a link leads there.
 */
export async function locate(
  { folder, page }: Pick<ToolContext, "folder" | "page">,
  given: string,
): Promise<string> {
  if (given.includes("\0")) throw new ToolRefusal("That is not a path.");
  const full = path.resolve(folder, given);
  const [real = "", root = "", home = ""] = await Promise.all(
    [full, folder, page.home.folder].map(realPathOf),
  );
  if (await isPrivateFile(full, folder)) throw new ToolRefusal(privateNotice(given));
  if (!isWithin(root, real) || isWithin(home, real)) {
    throw new ToolRefusal(`"${given}" is outside the project. Only files of the project can be used.`);
  }
  return real;
}

/** To the letter: where "Lake" and "lake" are two folders, only one of them is the project. */
function isWithin(folder: string, file: string): boolean {
  return file === folder || file.startsWith(folder + path.sep);
}
