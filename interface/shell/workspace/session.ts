import { bridge, messageOf } from "../../shared/bridge/bridge";
import { readAIConfig } from "../../shared/models";
import { notice } from "../../shared/notices";
import { keptWidth, useSideChat } from "../chat/useSideChat";
import { saveLastProject } from "../projects/lastProject";
import { activateFolder } from "../projects/projectActions";
import { useProjects } from "../projects/useProjects";
import { tabs, useTabs } from "../tabs/useTabs";
import { restorableTabs } from "./restorableTabs";
import { useScreen } from "./useScreen";

/**
 * Brings the last session back and keeps the present one from then on. What cannot be read is named and
 * left as it is stored until the user changes it.
 */
export async function startSession(): Promise<void> {
  try {
    await restore();
  } catch (error) {
    console.error("[App] restoring the saved state failed; starting fresh:", error);
    notice(`The last session could not be restored. ${messageOf(error)}`);
  }
  useTabs.subscribe((now, before) => {
    if (now.tabs !== before.tabs) saveTabs();
  });
  useProjects.subscribe((now, before) => {
    if (now.active && now.active !== before.active) void saveLastProject(now.active);
  });
  // Another window may have chosen another model, or set up the first one.
  window.addEventListener("focus", () => void readAIConfig().catch(() => undefined));
  useScreen.setState({ isRestoring: false });
}

async function restore(): Promise<void> {
  const host = bridge();
  const [lastFolder, savedTabs, projects, lastId, chatWidth] = await Promise.all([
    readable("The last project", host.loadAppData?.("lastProject")),
    readable("The list of open tabs", host.loadAppData?.("tabs")),
    readable("The list of projects", host.getProjects?.()),
    readable("The last project", host.loadAppData?.("lastProjectId")),
    readable("The width of the chat", host.loadAppData?.("chatWidth")),
    readable("The assistant's setup", host.loadAIConfig && readAIConfig()),
  ]);
  if (typeof chatWidth === "number") useSideChat.setState({ width: keptWidth(chatWidth) });
  const list = projects ?? [];
  const active = (lastId ? list.find((project) => project.id === lastId) : list[0]) ?? null;
  useProjects.setState({ projects: list, active });

  if (savedTabs !== undefined) {
    // Tabs that were asked for meanwhile, by the host or another pane, come after the restored ones.
    const opened = useTabs.getState().tabs;
    tabs.replace(await restorableTabs(savedTabs, async (path) => host.fileExists?.(path)));
    opened.forEach(tabs.open);
    saveTabs();
  }
  const folder = typeof lastFolder === "string" && lastFolder !== "" ? lastFolder : active?.last_path;
  // The home stays in front meanwhile; a folder that has gone is shown there with a way to find it.
  if (folder && (await host.fileExists?.(folder))) void activateFolder(folder);
}

/** The value, or undefined with a notice when it cannot be read. */
async function readable<Value>(
  what: string,
  reading: Promise<Value> | undefined,
): Promise<Value | undefined> {
  try {
    return await reading;
  } catch (error) {
    notice(`${what} cannot be read. ${messageOf(error)}`);
    return undefined;
  }
}

function saveTabs(): void {
  void bridge().saveAppData?.("tabs", useTabs.getState().tabs);
}
