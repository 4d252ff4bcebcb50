import { baseName } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { revealFile } from "../../shared/files/reveal";
import { notice } from "../../shared/notices";
import { finishWork } from "../../shared/unsaved";
import { START_PAGE, titleForUrl } from "../browser";
import { useProjects } from "../projects/useProjects";
import { tabForFile } from "../tabs/tabForFile";
import { tabs } from "../tabs/useTabs";

/** Opens a file in the tab that its kind has, or shows it in the system's file manager. */
export function openFile(file: { name: string; path: string }, page?: number): void {
  const tab = tabForFile(file, page);
  if (tab) tabs.open(tab);
  else void revealFile(file.path);
}

/** Lets the user choose any file of this computer. */
export async function chooseFile(): Promise<void> {
  const path = await bridge().selectFile?.({ title: "Open a file" });
  if (path) openFile({ name: baseName(path), path });
}

/** Opens a link: the external code editor's own, or a page in a browser tab. */
export function openUrl(url: string): void {
  if (url === "app://vscode") return void launchEditor();
  const address = url.replace(/^file:\/+/i, "app-file:///");
  tabs.open({ id: address, title: titleForUrl(address), type: "browser", url: address });
}

async function launchEditor(): Promise<void> {
  const { folder } = useProjects.getState();
  const answer = folder ? await bridge().launchVSCode?.(folder) : undefined;
  if (answer && !answer.success) notice(answer.error);
}

export function openBrowser(): void {
  tabs.open({ id: `browser-${Date.now()}`, title: "New tab", type: "browser", url: START_PAGE });
}

export function openTerminal(): void {
  tabs.open({ id: "terminal", title: "Terminal", type: "terminal" });
}

/** Closes a tab once its unsaved work is finished; the user may stay. */
export async function closeTab(id: string): Promise<void> {
  if (await finishWork(id)) tabs.close(id);
}
