/*
 * Shows a dialog that picks a folder, a file or a place to save. The typed path and the listing
 * are separate states: opening a folder sets both, while typing changes the path at once and the
 * listing after a short delay. Whatever way a path is confirmed, it goes through `choose`, which
 * checks it against the disk and either finishes, opens a folder or shows an error. Refs hold what
 * must outlast a change of folder without a new render: the file name, and whether the user has
 * typed.
 */
import { ArrowUp, File, Folder, FolderPlus } from "lucide-react";
import { useCallback, useEffect, useLayoutEffect, useRef, useState, type KeyboardEvent } from "react";
import type { FileFilter, FolderListing } from "../../../bridge/files";
import { baseName, folderOf, joinPath } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { Button, classNames, IconButton, TextField, walkWithArrows } from "../../shared/controls";
import { confirmAction, Dialog, promptText } from "../../shared/dialogs";
import { completePath, fitsFilters, withExtension } from "./path";

/**
 * Lives outside the component, so the next chooser of any kind starts where the last one was,
 * until the page is reloaded.
 */
let lastFolder = "";

interface ChooserProps {
  kind: "folder" | "file" | "save";
  title: string;
  filters?: FileFilter[];
  /** A name for a new file, or a whole path. */
  suggested?: string;
  /**
   * Receives null on cancel. The dialog does not remove itself; the receiver has to.
   */
  onFinish(path: string | null): void;
}

/** Chooses a path on this computer, by typing it or by walking through its folders. */
export function Chooser({ kind, title, filters, suggested, onFinish }: ChooserProps) {
  const [listing, setListing] = useState<FolderListing | null>(null);
  const [typed, setTyped] = useState("");
  const [error, setError] = useState<string | null>(null);
  /** A path typed by hand, which the list below it follows. */
  const [sought, setSought] = useState("");
  const field = useRef<HTMLInputElement>(null);
  const list = useRef<HTMLUListElement>(null);
  // Stays true once set, so that a late first listing neither overwrites nor selects what the user
  // typed.
  const hasTyped = useRef(false);
  // Kept apart from the typed path, so that a name for saving survives a walk through other
  // folders.
  const fileName = useRef(suggested ? baseName(suggested) : "");

  // On failure it shows the error and gives null; callers then stop and leave the present listing
  // as it is.
  const read = useCallback(async (folder: string): Promise<FolderListing | null> => {
    const answer = await bridge().listFolder?.(folder);
    if (answer?.success) return answer;
    setError(answer?.error ?? "Folders can only be read in the desktop app.");
    return null;
  }, []);

  const open = useCallback(
    async (folder: string, isFirst = false) => {
      const next = await read(folder);
      if (!next) return;
      lastFolder = next.path;
      // Drops a delayed listing that would replace the folder just opened. The first opening
      // leaves it alone, as the user may already be typing.
      if (!isFirst) setSought("");
      setError(null);
      setListing(next);
      // The root `/` keeps its single slash, while `/p` becomes `/p/`, to which saving adds the
      // file name.
      const inside = next.path.endsWith("/") ? next.path : `${next.path}/`;
      const shown = kind === "save" ? inside + fileName.current : inside;
      // Whoever types before the first folder has been read keeps the typed path.
      if (!isFirst || !hasTyped.current) setTyped(shown);
    },
    [kind, read],
  );

  useEffect(() => {
    void open((suggested && folderOf(suggested)) || lastFolder || "~", true);
  }, [open, suggested]);

  useEffect(() => {
    if (sought === "") return;
    // Clearing the timer stops a request that has not begun; this flag discards the answer of one
    // that has.
    let isWanted = true;
    const timer = setTimeout(async () => {
      // Asks the bridge directly and not through `read`, because a half-typed path is no error to
      // show. If the whole path is no folder, its parent is listed; for saving, the last part is a
      // file name, so only the parent is tried.
      const whole = kind === "save" ? undefined : await bridge().listFolder?.(sought);
      const answer = whole?.success ? whole : await bridge().listFolder?.(folderOf(sought));
      if (isWanted && answer?.success) setListing(answer);
    }, 150);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [kind, sought]);

  // What is typed or pasted next takes the place of the suggestion.
  const hasSuggestion = listing !== null;
  useLayoutEffect(() => {
    const input = field.current;
    if (!hasSuggestion || !input || hasTyped.current) return;
    // For saving only the name is selected: in `/p/refs.bib` the selection starts at 3, after
    // `/p/`, so typing keeps the folder.
    input.setSelectionRange(kind === "save" ? folderOf(input.value).length + 1 : 0, input.value.length);
  }, [hasSuggestion, kind]);

  async function choose(path: string): Promise<void> {
    const full = await absolutePath(path);
    // A file to save is looked up with its ending, the name it will really get: `/a/refs` with a
    // `bib` filter asks about `/a/refs.bib`.
    const about = await bridge().statFile?.(kind === "save" ? withExtension(full, filters) : full);
    const isFolder = about?.success === true && !about.isFile;
    if (kind === "folder") {
      if (!isFolder) return setError("There is no folder at this path.");
      // Reading the folder first keeps the dialog open with an error when it cannot be read, and
      // hands on the path as the host writes it.
      const found = await read(full);
      if (found) onFinish(found.path);
      return;
    }
    // For files and saving, a folder is not an answer but a step: it is opened instead.
    if (isFolder) return open(full);
    if (kind === "file") {
      if (about?.success) onFinish(full);
      else setError("There is no file at this path.");
      return;
    }
    if (baseName(full) === "") return setError("Enter a name for the file.");
    if (about?.success) {
      const name = baseName(withExtension(full, filters));
      if (!(await confirmAction(`"${name}" is already there. Replace it?`, "Replace", { danger: true })))
        return;
    }
    // Passed on without the added ending; `showSaveDialog` adds it afterwards.
    onFinish(full);
  }

  async function complete(event: KeyboardEvent): Promise<void> {
    if (event.key !== "Tab" || event.shiftKey || typed === "") return;
    // Has to happen before the first await, or the browser would already have moved the focus.
    event.preventDefault();
    const folder = /[/\\]$/.test(typed) ? typed : `${folderOf(typed)}/`;
    const next = await read(folder);
    if (!next) return;
    setError(null);
    setListing(next);
    const completed = completePath(typed, next.entries);
    // Nothing was left to complete, so Tab moves on to the first entry of the list.
    if (completed === typed) list.current?.querySelector("button")?.focus();
    else if (completed.endsWith("/") && kind !== "save") await open(completed);
    else setTyped(completed);
  }

  async function makeFolder(): Promise<void> {
    if (!listing) return;
    const name = await promptText("Name of the new folder");
    if (!name) return;
    const answer = await bridge().createFolder?.(listing.path, name);
    if (answer?.success) await open(joinPath(listing.path, name));
    else setError(answer?.error ?? "The folder could not be made.");
  }

  // Folders stay visible whatever the filters say, since they are the way to the files.
  const entries = (listing?.entries ?? []).filter(
    (entry) => entry.type === "folder" || (kind !== "folder" && fitsFilters(entry.name, filters)),
  );

  return (
    <Dialog
      title={title}
      width="w-[620px]"
      flush
      onClose={() => onFinish(null)}
      actions={
        <>
          <Button look="quiet" icon={FolderPlus} className="mr-auto" onClick={makeFolder}>
            New folder
          </Button>
          <Button onClick={() => onFinish(null)}>Cancel</Button>
          <Button look="solid" onClick={() => choose(typed)}>
            {kind === "save" ? "Save" : "Choose"}
          </Button>
        </>
      }
    >
      <form
        className="flex items-start gap-2 border-b border-hairline p-4"
        onSubmit={(event) => {
          event.preventDefault();
          void choose(typed);
        }}
      >
        <IconButton
          icon={ArrowUp}
          label="Parent folder"
          disabled={!listing?.parent}
          onClick={() => listing?.parent && open(listing.parent)}
        />
        <div className="min-w-0 flex-1">
          <TextField
            ref={field}
            label="Path"
            hideLabel
            autoFocus
            value={typed}
            error={error}
            className="font-mono text-secondary"
            onChange={(event) => {
              hasTyped.current = true;
              setTyped(event.target.value);
              setSought(event.target.value);
              if (kind === "save") fileName.current = baseName(event.target.value);
            }}
            onKeyDown={complete}
          />
        </div>
      </form>
      <ul
        ref={list}
        aria-label="Entries of the folder"
        className="h-[min(46vh,380px)] overflow-y-auto p-2"
        onKeyDown={(event) => walkWithArrows(event, "button")}
      >
        {entries.map((entry) => (
          <li key={entry.path}>
            <button
              type="button"
              onClick={() => {
                if (entry.type === "folder") return open(entry.path);
                // One click only fills in the path; a double click or the button chooses it. The
                // remembered name goes along when another folder is opened for saving.
                fileName.current = entry.name;
                setTyped(entry.path);
              }}
              onDoubleClick={() => entry.type === "file" && choose(entry.path)}
              className={classNames(
                "flex h-7 w-full items-center gap-2 rounded px-2 text-left hover:bg-ink/6",
                typed === entry.path && "bg-emerald-700/10",
              )}
            >
              {entry.type === "folder" ? (
                <Folder size={16} strokeWidth={1.75} className="shrink-0 text-faint" aria-hidden />
              ) : (
                <File size={16} strokeWidth={1.75} className="shrink-0 text-faint" aria-hidden />
              )}
              <span className="truncate">{entry.name}</span>
            </button>
          </li>
        ))}
        {listing && entries.length === 0 && (
          <li className="p-6 text-center text-faint">
            {kind === "folder"
              ? "There are no folders in here. You can choose this one."
              : "Nothing to choose in here."}
          </li>
        )}
      </ul>
    </Dialog>
  );
}

/** A typed path without the slashes at its end, and with the user's own folder in place of "~". */
async function absolutePath(typed: string): Promise<string> {
  // `/p/papers/` loses its last slash, but `/` and `C:\` stay whole, because a slash is cut only
  // after a character that is neither slash nor colon.
  const path = typed.trim().replace(/(?<=[^/\\:])[/\\]+$/, "");
  // Matches `~` and `~/x`, but not a name such as `~x`. If the own folder cannot be listed, the
  // path goes on with its `~`.
  if (!/^~(?=$|[/\\])/.test(path)) return path;
  const own = await bridge().listFolder?.("~");
  return own?.success ? own.path + path.slice(1) : path;
}
