import type { ProjectRecord } from "../../../bridge/projects";
import { recencyGroup, recencyGroups } from "./projectTexts";

/** From this many projects on there is a box to filter them. */
const FILTERED_FROM = 6;

interface ProjectGroups {
  /** How many projects there are before the filter. */
  count: number;
  hasFilter: boolean;
  /** The open project, or the last one. */
  featured: ProjectRecord | null;
  groups: { heading: string; projects: ProjectRecord[] }[];
}

/** What the home lists. Projects without a folder are not shown at all. */
export function groupProjects(
  all: ProjectRecord[],
  activeId: string | undefined,
  typed: string,
): ProjectGroups {
  const projects = all.filter((project) => project.last_path);
  const hasFilter = projects.length >= FILTERED_FROM;
  const filter = hasFilter ? typed.trim().toLowerCase() : "";
  const shared = { count: projects.length, hasFilter };
  if (filter !== "") {
    const matches = projects.filter((project) =>
      [project.name, project.last_path].some((text) => text.toLowerCase().includes(filter)),
    );
    const heading = `${matches.length} ${matches.length === 1 ? "match" : "matches"}`;
    return { ...shared, featured: null, groups: matches.length > 0 ? [{ heading, projects: matches }] : [] };
  }
  const featured = projects.find((project) => project.id === activeId) ?? null;
  const others = projects.filter((project) => project !== featured);
  return {
    ...shared,
    featured,
    groups: recencyGroups
      .map((heading) => ({
        heading,
        projects: others.filter((project) => recencyGroup(project.updated_at) === heading),
      }))
      .filter((group) => group.projects.length > 0),
  };
}
