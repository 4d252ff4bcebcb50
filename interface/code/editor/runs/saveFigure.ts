import { joinPath } from "../../../../bridge/rules/paths";
import { aiWorkspaceSubfolders, projectFolders } from "../../../../bridge/rules/projectLayout";
import { bridge, messageOf } from "../../../shared/bridge/bridge";
import { notice } from "../../../shared/notices";

/** Puts a figure among the project's plots, named after the file that drew it. Answers whether it is there. */
export async function saveFigure(
  base64: string,
  index: number,
  fileName: string,
  projectDir: string | undefined,
): Promise<boolean> {
  const write = bridge().writeFileBase64;
  if (!write || !projectDir) return false;
  const name = `${fileName.replace(/\.[^.]*$/, "")}_fig${index + 1}.png`;
  try {
    await write(joinPath(projectDir, projectFolders.workspace, aiWorkspaceSubfolders.plots, name), base64);
    return true;
  } catch (failure) {
    notice(`The figure could not be saved. ${messageOf(failure)}`);
    return false;
  }
}
