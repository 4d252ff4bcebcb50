import { startTransition, useCallback, useEffect, useMemo, useRef, useState } from "react";
import type { FileTreeNode } from "../../../bridge/files";
import { pathKey } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { isIgnoredChange } from "./rows";

/** The project's files as the host reports them, read again whenever something changes on the disk. */
export function useProjectTree(
  projectPath: string,
  projectId: string | undefined,
): {
  /** Null until the first answer. */
  nodes: FileTreeNode[] | null;
  /** The project's folder itself is not there any more. */
  isGone: boolean;
  /** How the host has indexed a file, or undefined. */
  statusOf(path: string): string | undefined;
  reload(): Promise<void>;
  /** Reads and follows the folder anew: one that came back is no longer watched. */
  retry(): Promise<void>;
} {
  const [nodes, setNodes] = useState<FileTreeNode[] | null>(null);
  const [isGone, setGone] = useState(false);
  const [statuses, setStatuses] = useState<Record<string, string>>({});
  const reading = useRef<Promise<void> | null>(null);
  const again = useRef(false);

  const readStatuses = useCallback(async () => {
    const answer = projectId ? await bridge().getEmbeddingStatus?.(projectId) : undefined;
    if (answer)
      setStatuses(Object.fromEntries(Object.entries(answer).map(([path, text]) => [pathKey(path), text])));
  }, [projectId]);

  // A burst of changes costs one reading after the one under way, never one each.
  const reload = useCallback((): Promise<void> => {
    if (reading.current) {
      again.current = true;
      return reading.current;
    }
    const run = async (): Promise<void> => {
      do {
        again.current = false;
        const found = (await bridge().readDirectory?.(projectPath)) ?? [];
        const isMissing = found.length === 0 && (await bridge().fileExists?.(projectPath)) === false;
        startTransition(() => {
          setGone(isMissing);
          setNodes(found);
        });
      } while (again.current);
      await readStatuses();
    };
    reading.current = run().finally(() => {
      reading.current = null;
    });
    return reading.current;
  }, [projectPath, readStatuses]);

  useEffect(() => {
    void reload();
    const removers = [
      bridge().onFsChanged?.((_event, { filename }) => {
        if (!isIgnoredChange(filename)) void reload();
      }),
      bridge().onEmbeddingStatusUpdated?.(() => void readStatuses()),
    ];
    return () => removers.forEach((remove) => remove?.());
  }, [reload, readStatuses]);

  const retry = useCallback(async () => {
    await bridge().watchDirectory?.(projectPath);
    await reload();
  }, [projectPath, reload]);

  const statusOf = useCallback((path: string) => statuses[pathKey(path)], [statuses]);
  return useMemo(
    () => ({ nodes, isGone, statusOf, reload, retry }),
    [nodes, isGone, statusOf, reload, retry],
  );
}
