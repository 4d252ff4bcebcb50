/*
 * Answers a page's project calls from the project store of its home folder, and keeps on the page
 * which project is active. Folder paths get one spelling before they are stored or made active,
 * because a project is found by its folder through plain text comparison. Lists and details split
 * a record between them, and only the name is in both.
 */
import { mkdir, stat } from "node:fs/promises";
import path from "node:path";
import type { ProjectRecord, ProjectsBridge } from "../../bridge/projects";
import { standardFolders } from "../../bridge/rules/projectLayout";
import type { Family } from "../family";
import type { Home } from "../home";
import { attempt } from "../sentence";
import { openInEditor } from "../system/programs";
import { projectStore } from "./store";

export const projectsFamily: Family<ProjectsBridge> = {
  open: (page) => {
    const store = projectStore(page.home);
    return {
      async getProjects() {
        return (await store.all()).map(publicRecord);
      },
      saveProject: (record) => store.put({ ...record, last_path: spelled(record.last_path) }),
      // Without a last_path the fields go on unchanged, since there is nothing to spell.
      projectUpdateDetails: (id, fields) =>
        store.merge(id, fields.last_path ? { ...fields, last_path: spelled(fields.last_path) } : fields),
      async projectGetDetails(id) {
        const record = (await store.all()).find((project) => project.id === id);
        if (!record) return null;
        const {
          id: _id,
          last_path: _folder,
          status: _status,
          created_at: _made,
          updated_at: _used,
          ...details
        } = record;
        return details;
      },
      deleteProject: (id) => store.remove(id),
      ensureProjectStructure: (folder) =>
        attempt("The project's folders could not be made", async () => {
          // With recursive, a folder that already exists is no error, so this can be repeated on a
          // project in use.
          for (const name of standardFolders) await mkdir(path.join(folder, name), { recursive: true });
          return { success: true as const };
        }),
      async setActiveProjectDir(folder, id) {
        // A path that cannot be read counts as no folder: the active project is cleared and the
        // answer is false.
        const isFolder = (await stat(folder).catch(() => null))?.isDirectory() ?? false;
        page.project = isFolder
          ? { id: id ?? (await idOf(page.home, folder)), folder: spelled(folder) }
          : null;
        return isFolder;
      },
      launchVSCode: (folder) => openInEditor(folder),
    };
  },
};

/**
 * Stored records can carry further fields; picking these six keeps the others out of the list.
 */
function publicRecord(project: ProjectRecord & Record<string, unknown>): ProjectRecord {
  const { id, name, status, last_path, created_at, updated_at } = project;
  return { id, name, status, last_path, created_at, updated_at };
}

/** One folder has one spelling: callers compare paths as text. */
function spelled(folder: string): string {
  // For example, "/work/a/../b/" becomes "/work/b".
  const resolved = path.resolve(folder).replaceAll("\\", "/");
  // The root "/" is left alone, as stripping its slash would leave nothing.
  return resolved.length > 1 ? resolved.replace(/\/+$/, "") : resolved;
}

/**
 * A folder that no project has gives an empty id, so it can still become active.
 */
async function idOf(home: Home, folder: string): Promise<string> {
  const known = (await projectStore(home).all()).find((project) => project.last_path === spelled(folder));
  return known?.id ?? "";
}
