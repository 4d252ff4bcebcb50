/*
 * Ties one CodeFile to the life of a component: it is opened for a path, refreshed on each report
 * of a change to that path, and closed on unmount.
 */
import { useEffect, useState } from "react";
import { onFileChanged } from "../../../shared/files/fileChanges";
import { useUnsavedWork } from "../../../shared/unsaved";
import { CodeFile } from "./CodeFile";

/** Reads a pane's file, follows what others write, and keeps unsaved work from getting lost. */
export function useCodeFile(path: string | undefined, name: string, initialText: string): CodeFile {
  // Made once by the initializer, so a new path goes to `open` on the same object and does not
  // replace it.
  const [file] = useState(() => new CodeFile(path, initialText));
  useEffect(() => {
    if (!path) return;
    void file.open(path);
    return onFileChanged(path, () => void file.refresh());
  }, [file, path]);
  useEffect(() => () => file.close(), [file]);
  useUnsavedWork({
    name,
    // A pane without a path does not count as dirty here, whatever its text.
    isDirty: () => path !== undefined && file.isDirty,
    async save() {
      if (!(await file.save())) {
        throw new Error(`"${name}" was not saved. ${file.store.getState().error}`.trim());
      }
    },
  });
  return file;
}
