/*
 * Keeps the known projects as one list in a JSON file of the home folder. Every call goes back to
 * the file, so no list is held between calls. The changing methods hand a function to `change`,
 * which queues them under a key made from the file's path. When that function answers null,
 * nothing is written and the caller gets false.
 */
import type { ProjectRecord } from "../../bridge/projects";
import { inOrder } from "../files/writeWhole";
import type { Home } from "../home";
import { readRecord, writeRecord } from "../records";

type StoredProject = ProjectRecord & Record<string, unknown>;

export interface ProjectStore {
  /** Newest use first. */
  all(): Promise<StoredProject[]>;
  put(record: ProjectRecord): Promise<boolean>;
  merge(id: string, fields: Record<string, unknown>): Promise<boolean>;
  remove(id: string): Promise<boolean>;
}

/** The list of known projects. Every change reads, changes and writes in one turn. */
export function projectStore(home: Home): ProjectStore {
  const file = home.path("projects.json");

  async function all(): Promise<StoredProject[]> {
    // A null from `readRecord` counts as an empty list.
    const list = ((await readRecord(file, isProjectList)) ?? []) as StoredProject[];
    return list.toSorted((a, b) => b.updated_at - a.updated_at);
  }

  function change(work: (list: StoredProject[]) => StoredProject[] | null): Promise<boolean> {
    return inOrder(`projects ${file}`, async () => {
      const next = work(await all());
      if (next) await writeRecord(file, next);
      return next !== null;
    });
  }

  return {
    all,
    put: (record) =>
      change((list) => {
        const earlier = list.find((project) => project.id === record.id);
        // New fields win, and fields that only the stored entry has survive: { id: "a",
        // updated_at: 1, x: 2 } put with { id: "a", updated_at: 5 } gives updated_at 5 and keeps
        // x.
        return [{ ...earlier, ...record }, ...list.filter((project) => project !== earlier)];
      }),
    // `id` is spread last, so the fields cannot rename a project.
    merge: (id, fields) =>
      change((list) =>
        list.some((project) => project.id === id)
          ? list.map((project) => (project.id === id ? { ...project, ...fields, id } : project))
          : null,
      ),
    remove: (id) =>
      change((list) =>
        list.some((project) => project.id === id) ? list.filter((project) => project.id !== id) : null,
      ),
  };
}

function isProjectList(value: unknown): boolean {
  return (
    Array.isArray(value) && value.every((entry) => typeof (entry as StoredProject | null)?.id === "string")
  );
}
