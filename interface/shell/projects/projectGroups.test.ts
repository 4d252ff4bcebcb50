/*
 * Checks how the launcher's list is split into a featured project, groups by age and filter
 * matches.
 */
import { expect, it } from "vitest";
import type { ProjectRecord } from "../../../bridge/projects";
import { groupProjects } from "./projectGroups";

/**
 * In seconds, like the records' times.
 */
const now = Math.floor(Date.now() / 1000);

function projects(count: number): ProjectRecord[] {
  // Each project is 20 days older than the one before: p0 is from now, p2 from 40 days ago.
  return Array.from({ length: count }, (_, index) => ({
    id: `p${index}`,
    name: `Project ${index}`,
    status: "active",
    last_path: `/home/anna/work-${index}`,
    created_at: now,
    updated_at: now - index * 20 * 86_400,
  }));
}

it("puts the last project first and the others by how recently they were used", () => {
  // The added record has no folder, so four of the five count.
  const { featured, groups, count } = groupProjects(
    [{ ...projects(1)[0]!, id: "x", last_path: "" }, ...projects(4)],
    "p1",
    "",
  );
  expect(count).toBe(4);
  expect(featured?.id).toBe("p1");
  expect(groups.map((group) => [group.heading, ...group.projects.map((project) => project.id)])).toEqual([
    ["Today", "p0"],
    ["Earlier", "p2", "p3"],
  ]);
});

it("filters by name and folder, the open project too, once there are six", () => {
  // Five projects are too few for a filter, so the text is ignored. With six it is trimmed and
  // lowercased, and matches only p1, by its folder.
  expect(groupProjects(projects(5), "p1", "work-1").featured?.id).toBe("p1");
  const { featured, groups } = groupProjects(projects(6), "p1", " WORK-1 ");
  expect(featured).toBeNull();
  expect(groups).toMatchObject([{ heading: "1 match", projects: [{ id: "p1" }] }]);
  expect(groupProjects(projects(6), "p1", "nothing").groups).toEqual([]);
});
