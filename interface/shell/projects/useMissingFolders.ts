/*
 * Asks the host about one project folder after another whenever the list of projects changes, and
 * updates the returned set as each answer arrives.
 */
import { useEffect, useState } from "react";
import type { ProjectRecord } from "../../../bridge/projects";
import { bridge } from "../../shared/bridge/bridge";

/** The ids of the projects whose folder the host reports as gone. A failed check says nothing. */
export function useMissingFolders(projects: ProjectRecord[]): ReadonlySet<string> {
  const [missing, setMissing] = useState<ReadonlySet<string>>(new Set());
  useEffect(() => {
    let isWanted = true;
    async function check(): Promise<void> {
      const exists = bridge().fileExists;
      if (!exists) return;
      for (const { id, last_path: folder } of projects) {
        // A project without a path and a check that rejects both count as present, so only a plain
        // negative answer marks a folder.
        const isThere = folder ? await exists(folder).catch(() => true) : true;
        // After a new list or an unmount, a late answer must not touch the state.
        if (!isWanted) return;
        setMissing((known) => {
          // Handing back the same set spares a render when nothing changed.
          if (known.has(id) === !isThere) return known;
          const next = new Set(known);
          if (isThere) next.delete(id);
          else next.add(id);
          return next;
        });
      }
    }
    void check();
    return () => {
      isWanted = false;
    };
  }, [projects]);
  return missing;
}
