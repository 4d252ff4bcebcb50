import { createContext, useContext, useEffect, useRef } from "react";
import { registerUnsaved, type UnsavedWork } from "./registry";

/** The tab that the panes below stand in. The shell gives it; panes never name their tab themselves. */
export const UnsavedArea = createContext<string | null>(null);

/** Keeps a pane's unsaved work known while the pane exists. The work may be a new object each time. */
export function useUnsavedWork(work: UnsavedWork): void {
  const area = useContext(UnsavedArea);
  const latest = useRef(work);
  useEffect(() => {
    latest.current = work;
  });
  useEffect(() => registerUnsaved(() => latest.current, area), [area]);
}
