import { lstat } from "node:fs/promises";
import path from "node:path";
import { freeFileName } from "../../bridge/rules/fileNames";
import { makeFolder } from "./change";
import { refuseInGoneProject } from "./saveFile";
import { inOrder } from "./writeWhole";

/**
 * Lets `write` make a file under the first free of "name.ext", "name 2.ext" …, in a folder that is made
 * where it is missing. Of several at once each gets a name of its own.
 */
export function writeNewFile<Answer>(
  folder: string,
  name: string,
  write: (file: string) => Promise<Answer>,
  projectFolder?: string,
): Promise<Answer> {
  return inOrder(`new file in ${folder}`, async () => {
    await refuseInGoneProject(path.join(folder, name), projectFolder);
    await makeFolder(folder);
    return write(path.join(folder, await freeFileName(name, (free) => isThere(path.join(folder, free)))));
  });
}

function isThere(file: string): Promise<boolean> {
  return lstat(file).then(
    () => true,
    () => false,
  );
}
