import { baseName } from "../../../bridge/rules/paths";
import { tabForFile } from "./tabForFile";
import { closeTab, type TabsState, type WorkspaceTab } from "./tabs";

/** Whether a path, or the id of a file's tab, names this file or something in this folder. */
export function isAtOrBelow(path: string, place: string): boolean {
  const file = path.replace(/::view-\d+$/, "");
  return file === place || file.startsWith(`${place}/`);
}

/** Lets the tabs of a renamed or moved file, or of all files in such a folder, show it at its new path. */
export function followFile(state: TabsState, from: string, to: string): TabsState {
  const moved = (id: string): string => (isAtOrBelow(id, from) ? to + id.slice(from.length) : id);
  const isOver = ({ id }: WorkspaceTab): boolean =>
    // It stood for an earlier file of the new name, or the new name is of a kind that has no tab.
    isAtOrBelow(id, from) ? fileTab(moved(id)) === null : isAtOrBelow(id, to);
  const { tabs, split } = state.tabs.filter(isOver).reduce((now, { id }) => closeTab(now, id), state);
  return {
    tabs: tabs.map((tab) => (isAtOrBelow(tab.id, from) ? { ...tab, ...fileTab(moved(tab.id)) } : tab)),
    split: split && { ...split, left: moved(split.left), right: moved(split.right) },
  };
}

/** The tab of a file by its id, which for a second view has a number behind the path. */
function fileTab(id: string): WorkspaceTab | null {
  const [path = "", view] = id.split("::view-");
  const tab = tabForFile({ name: baseName(path), path });
  return tab && view ? { ...tab, id, title: `${tab.title} (${view})` } : tab;
}
