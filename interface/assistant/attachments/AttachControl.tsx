/*
 * Lets the user pick files to pin, from a search in the project or from the system's file dialog.
 * The panel holds the query, and a hook turns it into results after a short pause, dropping
 * answers that come too late. Pinned files are kept by the parent: a choice only travels up
 * through onPin, and the pinned list comes back down to mark files as attached.
 */
import { FolderOpen, Paperclip } from "lucide-react";
import { useEffect, useState } from "react";
import type { FileMatch } from "../../../bridge/files";
import { folderOf } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { Button, SearchField } from "../../shared/controls";
import { Popover } from "../../shared/menus";
import { Spinner } from "../../shared/status";
import type { ContextFile } from "./contextFiles";

/**
 * In milliseconds. Typing "a" and then "ab" within this time clears the first timer, so only "ab"
 * is searched for.
 */
const SEARCH_DELAY = 150;
/**
 * Limits the list, not the count: with 95 matches and 40 returned, the panel says "Showing 40 of
 * 95 matches".
 */
const MOST_FILES = 40;

/** Pins a file of the project, or any other, to the next messages. */
export function AttachControl({
  projectDir,
  pinned,
  onPin,
}: {
  projectDir: string;
  pinned: readonly ContextFile[];
  onPin(path: string): void;
}) {
  return (
    <Popover
      label="Attach Files"
      side="top"
      className="flex w-80 flex-col"
      trigger={
        <Button look="quiet" small icon={Paperclip}>
          Attach
        </Button>
      }
    >
      {(close) => (
        <AttachPanel
          projectDir={projectDir}
          pinned={pinned}
          onPin={(path) => {
            close();
            onPin(path);
          }}
          onExternal={async () => {
            // Closes before waiting, so the popover does not stay open behind the file dialog.
            close();
            // The bridge may lack this method. Then, as when no path comes back, nothing is
            // pinned.
            const path = await bridge().selectFile?.();
            if (path) onPin(path);
          }}
        />
      )}
    </Popover>
  );
}

/**
 * The part of a successful search answer that the panel shows; such an answer is stored as it is.
 */
interface Found {
  files: FileMatch[];
  matched: number;
  showing: number;
  truncated: boolean;
}

/**
 * One shared object, so setting it again while it is already the state changes nothing for React.
 */
const NOTHING: Found = { files: [], matched: 0, showing: 0, truncated: false };

function useProjectFiles(projectDir: string, query: string): { found: Found; isSearching: boolean } {
  const [found, setFound] = useState(NOTHING);
  // True from the first render when there is a project, otherwise the panel would briefly claim
  // that it has no documents.
  const [isSearching, setIsSearching] = useState(projectDir !== "");
  useEffect(() => {
    const search = bridge().searchProjectFiles;
    // Without a project or a search method there is nothing to wait for, so old results and the
    // spinner are cleared at once.
    if (!projectDir || !search) {
      setFound(NOTHING);
      setIsSearching(false);
      return;
    }
    // Belongs to this run of the effect alone. Clearing the timer cannot stop a search already
    // under way, so its answer is ignored through this flag.
    let isCurrent = true;
    // The earlier results stay in place meanwhile, so the list does not flicker with each letter.
    setIsSearching(true);
    const show = (next: Found): void => {
      if (!isCurrent) return;
      setFound(next);
      setIsSearching(false);
    };
    const timer = setTimeout(() => {
      // A failed answer and a rejected promise both end as an empty list, so the spinner stops in
      // either case.
      search({ project_dir: projectDir, query, limit: MOST_FILES }).then(
        (answer) => show(answer.success ? answer : NOTHING),
        () => show(NOTHING),
      );
    }, SEARCH_DELAY);
    // Runs before the next query or project takes effect and when the panel goes away.
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [projectDir, query]);
  return { found, isSearching };
}

function AttachPanel({
  projectDir,
  pinned,
  onPin,
  onExternal,
}: {
  projectDir: string;
  pinned: readonly ContextFile[];
  onPin(path: string): void;
  onExternal(): void;
}) {
  const [query, setQuery] = useState("");
  const { found, isSearching } = useProjectFiles(projectDir, query);
  // Holds full paths, so it is compared with a match's abs and not with its path inside the
  // project.
  const paths = new Set(pinned.map((file) => file.path));
  return (
    <>
      <header className="flex items-center gap-2 px-3 pt-2.5 pb-2 font-medium">
        Attach Files
        {isSearching && <Spinner size={12} />}
      </header>
      <div className="px-2 pb-2">
        <SearchField
          label="Search files"
          placeholder="Search .py, .pdf, .tex, .rnb, .md…"
          autoFocus
          value={query}
          onValue={setQuery}
        />
      </div>
      <div className="max-h-64 min-h-16 overflow-y-auto border-t border-hairline p-1">
        {found.files.map((file) => (
          <button
            key={file.abs}
            type="button"
            disabled={paths.has(file.abs)}
            onClick={() => onPin(file.abs)}
            className="flex w-full flex-col rounded px-2 py-1 text-left hover:bg-emerald-700/10 disabled:opacity-50"
          >
            <span className="flex w-full items-center gap-2">
              <span className="min-w-0 flex-1 truncate">{file.name}</span>
              {paths.has(file.abs) && <span className="text-secondary text-faint">attached</span>}
            </span>
            {file.path.includes("/") && (
              <span className="w-full truncate text-secondary text-faint">{folderOf(file.path)}</span>
            )}
          </button>
        ))}
        {found.files.length === 0 && (
          <div className="px-2 py-1.5 text-soft">
            {projectDir ? (
              emptyText(isSearching, query)
            ) : (
              <>
                <p>No project open</p>
                <p className="text-secondary text-faint">Attach an external file instead.</p>
              </>
            )}
          </div>
        )}
      </div>
      {found.matched > found.showing && (
        <p className="border-t border-hairline px-3 py-1.5 text-secondary text-faint">
          Showing {found.showing} of {found.matched} matches
          {found.truncated && " (project walk was capped)"} — narrow the search.
        </p>
      )}
      <button
        type="button"
        onClick={onExternal}
        className="flex items-center gap-2 border-t border-hairline px-3 py-2 text-left hover:bg-emerald-700/10"
      >
        <FolderOpen size={14} aria-hidden />
        Attach external…
      </button>
    </>
  );
}

/**
 * Searching comes first, because an empty list says nothing until the answer is there. An empty
 * query lists the project's documents, so finding none then means there are none to offer.
 */
function emptyText(isSearching: boolean, query: string): string {
  if (isSearching) return "Searching…";
  return query === "" ? "No documents in this project" : "No matching files";
}
