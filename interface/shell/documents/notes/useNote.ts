import { useCallback, useEffect, useRef, useState } from "react";
import { bridge, messageOf } from "../../../shared/bridge/bridge";
import { chooseAction } from "../../../shared/dialogs";
import { onFileChanged } from "../../../shared/files/fileChanges";
import { notice } from "../../../shared/notices";
import { useUnsavedWork } from "../../../shared/unsaved";
import type { NoteFile } from "./noteFile";
import { readNote } from "./readNote";

interface Draft {
  text: string;
  /** The file's text that the editing began with, as it stood on the disk. */
  original: string;
}

/**
 * A note's file and the edit of it. The file is followed while it is only shown; once it is edited,
 * nothing that is read replaces the typed text, and a change made by another program is asked about
 * before anything is written over it.
 */
export function useNote(path: string | undefined, title: string, everyMs: number | null) {
  const [file, setFile] = useState<NoteFile | null>(null);
  const [draft, setDraft] = useState<Draft | null>(null);
  const [isSaving, setSaving] = useState(false);
  const current = useRef<Draft | null>(null);
  const reads = useRef(0);

  const change = useCallback((next: Draft | null) => {
    current.current = next;
    setDraft(next);
  }, []);

  const read = useCallback(async (): Promise<void> => {
    if (!path) return;
    const number = ++reads.current;
    const found = await readNote(path, title);
    // An older answer, or one that comes after the editing began, says nothing new.
    if (number !== reads.current || current.current) return;
    setFile((shown) => (isSame(shown, found) ? shown : found));
  }, [path, title]);

  const isEditing = draft !== null;
  useEffect(() => {
    if (!path || isEditing) return;
    void read();
    const stop = onFileChanged(path, () => void read());
    let timer: ReturnType<typeof setTimeout> | undefined;
    const again = (): void => {
      if (everyMs !== null) timer = setTimeout(() => void read().finally(again), everyMs);
    };
    again();
    return () => {
      stop();
      clearTimeout(timer);
      timer = undefined;
      reads.current += 1;
    };
  }, [path, everyMs, isEditing, read]);

  const edit = useCallback(async () => {
    if (!path) return;
    const found = await readNote(path, title);
    if (current.current) return;
    setFile(found);
    if (found.kind === "text") change({ text: found.text, original: found.text });
  }, [path, title, change]);

  const type = useCallback(
    (text: string) => {
      if (current.current) change({ ...current.current, text });
    },
    [change],
  );

  /** Writes the edit. Rejects with a sentence fit to show; the edit then stays in the editor. */
  const write = useCallback(async (): Promise<void> => {
    const edited = current.current;
    if (!path || !edited || !isChanged(edited)) return;
    let text = edited.text;
    const onDisk = (await bridge().readFile?.(path)) ?? null;
    const isOthers = onDisk !== edited.original && onDisk !== text;
    if (isOthers && (onDisk !== null || (await bridge().fileExists?.(path)))) {
      const answer = await chooseAction(
        `Another program changed "${title}" while you edited it. Which text stays?`,
        ["The file's", "Mine"],
      );
      if (answer === null) throw new Error("another program changed the file.");
      if (answer === "The file's") {
        if (onDisk === null) throw new Error("the file is not text any more.");
        text = onDisk;
      }
    }
    if (text !== onDisk) {
      const answer = await bridge().writeFile?.(path, text);
      if (!answer?.success) throw new Error(answer?.error || "unknown error");
    }
    setFile({ kind: "text", text });
    // What was typed while the file was written is still to be saved.
    const latest = current.current ?? edited;
    change({ text: latest.text === edited.text ? text : latest.text, original: text });
  }, [path, title, change]);

  const save = useCallback(async (): Promise<boolean> => {
    setSaving(true);
    try {
      await write();
      return true;
    } catch (error) {
      const why = messageOf(error).replace(/\.$/, "");
      notice(`Could not save ${path}: ${why}. Your edit is still in the editor.`);
      return false;
    } finally {
      setSaving(false);
    }
  }, [write, path]);

  const finish = useCallback(async () => {
    if ((await save()) && !(current.current && isChanged(current.current))) change(null);
  }, [save, change]);

  useUnsavedWork({
    name: title,
    isDirty: () => current.current !== null && isChanged(current.current),
    save: write,
  });

  return { file, draft: draft?.text ?? null, isSaving, edit, type, save, finish, read };
}

function isChanged(draft: Draft): boolean {
  return draft.text !== draft.original;
}

function isSame(a: NoteFile | null, b: NoteFile): boolean {
  return JSON.stringify(a) === JSON.stringify(b);
}
