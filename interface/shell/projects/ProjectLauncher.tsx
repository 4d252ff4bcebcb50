/*
 * Shows the list of projects with a way to open, filter and change them, and hands each action to
 * its owner through callbacks. On each render groupProjects splits the records into one featured
 * project and headed groups, based on the filter text held here, and the same row builder draws
 * both. A press on a row or Enter in the filter goes through activate, which decides between
 * locating, returning and opening. A listener on the window adds keys that bring the focus into
 * the list or the filter from elsewhere.
 */
import { FolderOpen, X } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import type { ProjectRecord } from "../../../bridge/projects";
import { Button, SearchField, walkWithArrows } from "../../shared/controls";
import { GetStartedCard } from "./GetStartedCard";
import { HomeStart } from "./HomeStart";
import { groupProjects } from "./projectGroups";
import { ProjectRow } from "./ProjectRow";
import { useMissingFolders } from "./useMissingFolders";

/**
 * The callbacks return nothing, so the launcher cannot know whether an action succeeded. What it
 * shows changes only once new props arrive.
 */
export interface ProjectLauncherProps {
  /** In the host's order. */
  projects: ProjectRecord[];
  /** The project that is open, or was last. */
  activeProjectId?: string;
  onOpenProject(project: ProjectRecord): void;
  onCreateProject(): void;
  onOpenFolder(): void;
  onRenameProject(id: string, name: string): void;
  onDeleteProject(id: string): void;
  onRelocateProject(project: ProjectRecord): void;
  /** At the page where a model is set up, or at the first one. */
  onOpenSettings(page: "providers" | "latex"): void;
  /**
   * Without it the rows get no handler either, and their menus leave the entry out.
   */
  onReveal?(path: string): void;
  /** Back to the open project. */
  onClose?(): void;
}

/** The screen on which the application opens, and where projects are changed. */
export function ProjectLauncher({ projects, activeProjectId, onClose, ...on }: ProjectLauncherProps) {
  const [filter, setFilter] = useState("");
  const missing = useMissingFolders(projects);
  // The featured record is one of the objects in projects, not a copy, which is why activate and
  // row can compare it by identity.
  const { count, hasFilter, featured, groups } = groupProjects(projects, activeProjectId, filter);
  const home = useRef<HTMLDivElement>(null);
  const filterBox = useRef<HTMLInputElement>(null);

  // The empty dependency list is sound because the handler reads only refs and the document, never
  // props or state. A handler that used such values would keep those of the first render.
  useEffect(() => {
    function onKeyDown(event: KeyboardEvent): void {
      // Combinations with a modifier stay free for the browser's and the application's shortcuts.
      if (event.ctrlKey || event.metaKey || event.altKey) return;
      const at = document.activeElement;
      // With nothing focused, browsers report the body or null as the active element.
      const isNowhere = !at || at === document.body;
      const isTyping = at instanceof HTMLElement && (at.matches("input, textarea") || at.isContentEditable);
      let target: HTMLElement | null | undefined;
      // A slash typed into a field, such as that of a rename, must stay a character. Focus on some
      // element outside the launcher also leaves the key alone. The filter's ref is null while the
      // box is not drawn, so the key then passes through untouched.
      if (event.key === "/" && !isTyping && (isNowhere || home.current?.contains(at)))
        target = filterBox.current;
      // Takes the first row in document order, which is the featured one if there is one. Once the
      // focus is on a row this branch no longer applies, and the handler on the main element moves
      // it from there.
      if (event.key === "ArrowDown" && isNowhere) target = home.current?.querySelector("[data-project]");
      if (!target) return;
      // The focus moves during keydown, so without this the slash would be typed into the filter
      // that has just received it.
      event.preventDefault();
      target.focus();
    }
    window.addEventListener("keydown", onKeyDown);
    return () => window.removeEventListener("keydown", onKeyDown);
  }, []);

  // The order matters: a missing folder is checked first, so even the open project leads to
  // locating its folder, not back to a workspace without one. Returning applies only to the
  // featured project and only when onClose is given. Without onClose the featured project is
  // opened like any other.
  function activate(project: ProjectRecord): void {
    if (missing.has(project.id)) on.onRelocateProject(project);
    else if (project === featured && onClose) onClose();
    else on.onOpenProject(project);
  }

  // Used for the featured project and for the groups alike. The word it passes on must agree with
  // what activate will do.
  const row = (project: ProjectRecord) => (
    <ProjectRow
      key={project.id}
      project={project}
      isMissing={missing.has(project.id)}
      featured={project === featured ? (onClose ? "Return" : "Open") : undefined}
      onActivate={() => activate(project)}
      onRename={(name) => on.onRenameProject(project.id, name)}
      onRelocate={() => on.onRelocateProject(project)}
      onDelete={() => on.onDeleteProject(project.id)}
      onReveal={on.onReveal && (() => on.onReveal?.(project.last_path))}
    />
  );

  return (
    <div ref={home} className="h-full overflow-y-auto">
      {onClose && (
        <Button
          look="quiet"
          icon={X}
          data-tip="Back to the workspace"
          onClick={onClose}
          className="fixed top-2 right-3 z-10 bg-paper"
        >
          Back to workspace
        </Button>
      )}
      <div className="mx-auto flex max-w-[1060px] gap-x-16 gap-y-8 px-8 max-md:flex-col max-md:py-8">
        <HomeStart
          onCreateProject={on.onCreateProject}
          onOpenFolder={on.onOpenFolder}
          onOpenSettings={() => on.onOpenSettings("latex")}
        />
        <main
          className="flex min-w-0 flex-1 flex-col gap-6 md:py-14"
          onKeyDown={(event) => walkWithArrows(event, "[data-project]")}
        >
          <GetStartedCard onOpenSettings={() => on.onOpenSettings("providers")} />
          <header className="flex h-10 items-center justify-between gap-4">
            <h2 className="text-lg font-semibold">
              Projects {count > 0 && <span className="ml-1 font-normal text-faint">{count}</span>}
            </h2>
            {hasFilter && (
              <div className="relative w-56">
                <SearchField
                  ref={filterBox}
                  label="Filter projects"
                  value={filter}
                  onValue={setFilter}
                  onKeyDown={(event) => {
                    // While text filters the list, featured is null and Enter takes the first
                    // match. With an empty filter it takes the featured project, or else the first
                    // row of the first group. With no match at all, first is undefined and Enter
                    // does nothing.
                    const first = featured ?? groups[0]?.projects[0];
                    if (event.key === "Enter" && first) activate(first);
                    // Leaving the field puts the focus nowhere, so the slash and the down arrow
                    // work again. The filter text stays.
                    if (event.key === "Escape") event.currentTarget.blur();
                  }}
                />
                {filter === "" && (
                  <kbd
                    aria-hidden
                    className="pointer-events-none absolute top-1.5 right-2 rounded border border-hairline px-1.5 font-mono text-[11px] leading-[18px] text-faint"
                  >
                    /
                  </kbd>
                )}
              </div>
            )}
          </header>

          {count === 0 && <NoProjects {...on} />}
          {featured && (
            <ProjectGroup heading={onClose ? "Open now" : "Continue where you left off"}>
              {row(featured)}
            </ProjectGroup>
          )}
          {groups.map((group) => (
            <ProjectGroup key={group.heading} heading={group.heading}>
              {group.projects.map(row)}
            </ProjectGroup>
          ))}
          {count > 0 && !featured && groups.length === 0 && (
            <div className="flex flex-col items-center gap-3 py-12 text-soft">
              <p>No project matches “{filter.trim()}”</p>
              <Button onClick={() => setFilter("")}>Clear the filter</Button>
            </div>
          )}
        </main>
      </div>
    </div>
  );
}

/**
 * The heading doubles as the section's accessible name. The children must be list items, since
 * they land directly in the list.
 */
function ProjectGroup({ heading, children }: { heading: string; children: React.ReactNode }) {
  return (
    <section aria-label={heading}>
      <h3 className="mb-2 text-secondary font-medium text-faint">{heading}</h3>
      <ul className="flex flex-col gap-px">{children}</ul>
    </section>
  );
}

/**
 * Shown when the count is zero. Records without a folder are not counted, so it can appear
 * although the host knows some.
 */
function NoProjects({
  onCreateProject,
  onOpenFolder,
}: Pick<ProjectLauncherProps, "onCreateProject" | "onOpenFolder">) {
  return (
    <div className="flex flex-col items-center gap-3 rounded-xl border border-dashed border-edge px-8 py-16 text-center">
      <FolderOpen size={28} strokeWidth={1.25} aria-hidden className="text-faint" />
      <h3 className="text-[15px] font-medium">No projects yet</h3>
      <p className="max-w-sm text-pretty text-soft">
        A project is a folder on this computer. Start a new one, or open a folder that already holds your
        papers and drafts.
      </p>
      <div className="mt-2 flex gap-2">
        <Button onClick={onOpenFolder}>Open folder</Button>
        <Button onClick={onCreateProject}>New project</Button>
      </div>
    </div>
  );
}
