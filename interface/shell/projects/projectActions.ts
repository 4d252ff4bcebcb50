import type { ProjectRecord } from "../../../bridge/projects";
import { baseName } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { notice } from "../../shared/notices";
import { finishWork } from "../../shared/unsaved";
import { sideChat } from "../chat/useSideChat";
import { tabs } from "../tabs/useTabs";
import { showWorkspace } from "../workspace/useScreen";
import { saveLastProject } from "./lastProject";
import { useProjects } from "./useProjects";

let latestActivation = 0;

async function readProjects(): Promise<ProjectRecord[]> {
  const projects = (await bridge().getProjects?.()) ?? [];
  useProjects.setState({ projects });
  return projects;
}

/**
 * Makes a folder the open project, under the record that belongs to it. Of two quick calls only the
 * later one applies, so that the shown project, its tabs and the host always agree. Answers false when
 * it did not come to that.
 */
export async function activateFolder(folder: string): Promise<boolean> {
  const turn = ++latestActivation;
  const isLatest = (): boolean => turn === latestActivation;
  const projects = await readProjects();
  const known = await recordFor(folder, projects);
  if (!isLatest()) return false;
  const made = await bridge().ensureProjectStructure?.(folder);
  if (!isLatest()) return false;
  if (made && !made.success) {
    // What may only be read, such as an archive, can still be worked with. Once said, that is known.
    const listing = await bridge().listFolder?.(folder);
    if (!isLatest()) return false;
    if (!known || !listing?.success) notice(made.error);
    if (!listing?.success) return false;
  }
  const now = Math.floor(Date.now() / 1000);
  const record: ProjectRecord = {
    ...(known ?? {
      id: `proj-${Date.now()}`,
      name: baseName(folder) || "Unnamed Project",
      status: "active",
      created_at: now,
    }),
    last_path: folder,
    updated_at: now,
  };
  await bridge().saveProject?.(record);
  if (!isLatest()) return false;
  // The host must know the project before any of its panes asks for something.
  await bridge().setActiveProjectDir?.(folder, record.id);
  if (!isLatest()) return false;
  inBackground(bridge().pythonEnsureEnv?.(record.id, folder));
  // Here and not in the explorer: panes follow their files also while the sidebar is hidden.
  inBackground(bridge().watchDirectory?.(folder));

  const before = useProjects.getState().active;
  if (before && (before.id !== record.id || before.last_path !== folder)) {
    tabs.closeAll();
    sideChat.removeFiles();
  }
  useProjects.setState({ active: record, folder });
  inBackground(readProjects());
  return true;
}

/** Whoever needs the result asks for it again and says what failed. */
function inBackground(work: Promise<unknown> | undefined): void {
  work?.catch(() => undefined);
}

/** The record of a folder: its own, or one of the same name whose folder was moved away. */
async function recordFor(folder: string, projects: ProjectRecord[]): Promise<ProjectRecord | undefined> {
  const own = projects.find((project) => project.last_path === folder);
  if (own) return own;
  for (const project of projects.filter((project) => project.name === baseName(folder))) {
    if (!project.last_path || (await bridge().fileExists?.(project.last_path)) === false) return project;
  }
  return undefined;
}

/** Shows a folder as the open project, once the present one's unsaved work is finished. */
async function enter(folder: string): Promise<void> {
  if (folder !== useProjects.getState().folder) {
    if ((await bridge().fileExists?.(folder)) === false) {
      return notice(`The folder "${folder}" could not be found. Choose where it is now with "Locate…".`);
    }
    if (!(await finishWork())) return;
    if (!(await activateFolder(folder))) return;
  }
  showWorkspace();
}

export async function openProject(project: ProjectRecord): Promise<void> {
  if (project.last_path) await enter(project.last_path);
}

export async function openFolder(): Promise<void> {
  const folder = await bridge().selectDirectory?.({ title: "Open a folder as a project" });
  if (folder) await enter(folder);
}

/** Sets a folder up as a project. One that is a project already is opened under its own record. */
export async function createProject(): Promise<void> {
  const folder = await bridge().selectDirectory?.({ title: "Choose a folder for the new project" });
  if (!folder) return;
  const made = await bridge().ensureProjectStructure?.(folder);
  if (made && !made.success) return notice(made.error);
  const projects = await readProjects();
  if (!projects.some((project) => project.last_path === folder)) {
    const now = Math.floor(Date.now() / 1000);
    const isSaved = await bridge().saveProject?.({
      id: crypto.randomUUID(),
      name: baseName(folder) || "Untitled project",
      status: "active",
      last_path: folder,
      created_at: now,
      updated_at: now,
    });
    if (!isSaved) return notice("The project could not be saved.");
  }
  await enter(folder);
}

/** Tells where a project's folder is now, and opens it. */
export async function relocateProject(project: ProjectRecord): Promise<void> {
  const folder = await bridge().selectDirectory?.({ title: `Where is "${project.name}" now?` });
  if (!folder) return;
  await bridge().projectUpdateDetails?.(project.id, { last_path: folder });
  await readProjects();
  await enter(folder);
}

export async function renameProject(id: string, name: string): Promise<void> {
  const trimmed = name.trim();
  if (trimmed === "") return;
  if (!(await bridge().projectUpdateDetails?.(id, { name: trimmed }))) {
    return notice("The project could not be renamed.");
  }
  await readProjects();
  const { active } = useProjects.getState();
  if (active?.id === id) useProjects.setState({ active: { ...active, name: trimmed } });
}

/** Forgets a project; its folder stays as it is. */
export async function deleteProject(id: string): Promise<void> {
  const wasActive = useProjects.getState().active?.id === id;
  if (wasActive && !(await finishWork())) return;
  if (!(await bridge().deleteProject?.(id))) return notice("The project could not be removed.");
  const [next] = await readProjects();
  if (!wasActive) return;
  tabs.closeAll();
  await saveLastProject(next ?? null);
  // Everything that belonged to the project ends with the page: its terminals, its Python, its chat.
  location.reload();
}
