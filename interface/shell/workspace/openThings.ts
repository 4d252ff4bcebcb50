import { baseName } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { notice } from "../../shared/notices";
import { finishWork } from "../../shared/unsaved";
import { useProjects } from "../projects/useProjects";
import { tabForFile } from "../tabs/tabForFile";
import { tabs } from "../tabs/useTabs";

/** Opens a file in the tab that its kind has, or shows it in the system's file manager. */
export function openFile(file: { name: string; path: string }, page?: number): void {
  const tab = tabForFile(file, page);
  if (tab) tabs.open(tab);
  else void revealFile(file.path);
}

async function revealFile(path: string): Promise<void> {
  const answer = await bridge().revealInExplorer?.(path);
  if (answer && !answer.success) notice(answer.error);
}

/** Lets the user choose any file of this computer. */
export async function chooseFile(): Promise<void> {
  const path = await bridge().selectFile?.({ title: "Open a file" });
  if (path) openFile({ name: baseName(path), path });
}

/** Opens a link: the external code editor's own, or a page. */
export async function openUrl(url: string): Promise<void> {
  const { folder } = useProjects.getState();
  const answer =
    url === "app://vscode"
      ? folder && (await bridge().launchVSCode?.(folder))
      : await bridge().openExternal?.(url);
  if (answer && !answer.success) notice(answer.error);
}

/** Closes a tab once its unsaved work is finished; the user may stay. */
export async function closeTab(id: string): Promise<void> {
  if (await finishWork(id)) tabs.close(id);
}
