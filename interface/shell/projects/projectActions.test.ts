// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from "vitest";
import type { ProjectRecord } from "../../../bridge/projects";
import { tabs, useTabs } from "../tabs/useTabs";
import { activateFolder, createProject, openProject } from "./projectActions";
import { useProjects } from "./useProjects";

/** A host that knows these projects, and folders that exist. */
function host(projects: ProjectRecord[], folders: string[]) {
  // Saving replaces this array: the saved record goes to the front, and an older one with the same
  // id drops out.
  let stored = projects;
  // An object, so that a test holding it sees later changes of the folder.
  const active = { folder: "" };
  globalThis.desktopBridge = {
    getProjects: async () => stored,
    saveProject: async (record) => {
      stored = [record, ...stored.filter((project) => project.id !== record.id)];
      return true;
    },
    fileExists: async (path) => folders.includes(path),
    ensureProjectStructure: async () => ({ success: true }),
    setActiveProjectDir: async (folder) => {
      active.folder = folder;
      return true;
    },
  };
  // A function, because stored is reassigned; the plain value would stay the initial list.
  return { active, stored: () => stored };
}

/**
 * The name is the last part of the path, "/a/thesis" giving "thesis". The search for a moved
 * folder depends on names matching in this way.
 */
function project(id: string, folder: string): ProjectRecord {
  const name = folder.split("/").at(-1) ?? "";
  return { id, name, status: "active", last_path: folder, created_at: 1, updated_at: 1 };
}

// Both stores live at module level and would carry a project or tabs from one test into the next.
beforeEach(() => {
  useProjects.setState({ projects: [], active: null, folder: null });
  tabs.closeAll();
});

describe("opening a folder", () => {
  it("uses the record of a folder that has moved", async () => {
    // Both records are named "thesis" and neither has the new path. The first one's folder still
    // exists, so it is passed over; "/old/thesis" is not among the folders, so the second record
    // is taken.
    const known = host(
      [project("there", "/a/thesis"), project("moved", "/old/thesis")],
      ["/a/thesis", "/new/thesis"],
    );
    await activateFolder("/new/thesis");
    expect(useProjects.getState().active).toMatchObject({ id: "moved", last_path: "/new/thesis" });
    expect(known.stored()).toHaveLength(2);
  });

  it("makes a record for a folder that nobody knows", async () => {
    // The same name is not enough here: the known folder still exists, so its record stays with
    // it.
    const known = host([project("there", "/a/thesis")], ["/a/thesis", "/new/thesis"]);
    await activateFolder("/new/thesis");
    expect(known.stored()[0]).toMatchObject({ name: "thesis", last_path: "/new/thesis" });
    expect(known.stored()[0]?.id).toMatch(/^proj-\d+$/);
  });

  it("applies only the later of two quick choices, however long the first one takes", async () => {
    const known = host([project("a", "/a"), project("b", "/b")], ["/a", "/b"]);
    const read = globalThis.desktopBridge?.getProjects;
    let goOn = (): void => undefined;
    // Holds up only the first read. It puts the normal one back before waiting, so the second
    // activation runs through while the first is stuck.
    globalThis.desktopBridge!.getProjects = async () => {
      globalThis.desktopBridge!.getProjects = read;
      await new Promise<void>((resolve) => (goOn = resolve));
      return known.stored();
    };
    const first = activateFolder("/a");
    expect(await activateFolder("/b")).toBe(true);
    // The first call resumes after the second has finished, finds that its turn is no longer the
    // latest, and stops before it saves or tells the host anything.
    goOn();
    expect(await first).toBe(false);
    expect(useProjects.getState()).toMatchObject({ active: { id: "b" }, folder: "/b" });
    expect(known.active.folder).toBe("/b");
  });
});

// The first opening has no project before it, so the restored tab stays. The second asks for the
// folder already open and activates nothing. Only the third leaves a project.
it("closes the tabs of a project that is left, and only those", async () => {
  host([project("a", "/a"), project("b", "/b")], ["/a", "/b"]);
  tabs.open({ id: "restored", title: "Restored", type: "note" });
  await openProject(project("a", "/a"));
  await openProject(project("a", "/a"));
  expect(useTabs.getState().tabs).toHaveLength(1);
  await openProject(project("b", "/b"));
  expect(useTabs.getState().tabs).toEqual([]);
});

it("opens a folder that is a project already under its own record", async () => {
  // The chosen folder matches a stored record, so no new id is made, and the activation saves
  // under "a" again.
  const known = host([project("a", "/a")], ["/a"]);
  globalThis.desktopBridge!.selectDirectory = vi.fn(async () => "/a");
  await createProject();
  expect(known.stored().map(({ id }) => id)).toEqual(["a"]);
  expect(useProjects.getState().active?.id).toBe("a");
});
