/*
 * Shows a pane's file as a button that opens a searchable list of files, with buttons below it to
 * create a file or open another. The caller owns the state: it passes in the files, the current
 * path and whether the list is open, and hears of each choice through the callbacks. Only the
 * search text is kept here, in `FileList`.
 */
import { Check, ChevronDown, FilePlus, FolderOpen } from "lucide-react";
import { useState } from "react";
import { pathKey } from "../../../../bridge/rules/paths";
import { accentPalette, type AccentName } from "../../accents/accents";
import { Button, classNames, SearchField, walkWithArrows } from "../../controls";
import { Popover } from "../../menus";

export interface SwitcherFile {
  name: string;
  /** Within the project. */
  relPath: string;
  /**
   * Identifies the file: it is the key of its row, so no two files may share it, and it is
   * compared with `currentPath`.
   */
  path: string;
}

interface FileSwitcherProps {
  files: readonly SwitcherFile[];
  /**
   * Without it no row is marked as current.
   */
  currentPath?: string;
  label: string;
  extLabel?: string;
  open: boolean;
  onOpenChange(open: boolean): void;
  /** Takes the focus, which the button would get otherwise. */
  onClosed?(): void;
  /** Closing the list afterwards is the caller's. */
  onSelect(file: SwitcherFile): void;
  onCreate(): void;
  onBrowse(): void;
  accent?: AccentName;
  /**
   * Shown whenever no row is left, be it for want of files or because the search matches none.
   */
  emptyHint: string;
}

/** More rows than anyone reads would only hold the page. */
const MOST_ROWS = 200;

/** The name of a pane's file, which opens a list of the project's others. */
export function FileSwitcher(props: FileSwitcherProps) {
  // The default accent is set here and again in `FileList`, which gets the props as they came,
  // without this default.
  const { label, extLabel, open, onOpenChange, onClosed, accent = "sky" } = props;
  return (
    <Popover
      label="Switch file"
      open={open}
      onOpenChange={onOpenChange}
      onClosed={onClosed}
      className="flex max-h-96 w-80 flex-col"
      trigger={
        <Button
          look="quiet"
          data-tip="Switch file  (Ctrl+P)"
          className="min-w-20 shrink! px-2 @max-2xl:max-w-40"
        >
          <span className="truncate text-ink">{label}</span>
          {extLabel && (
            <span className={classNames("rounded border px-1 text-[10px]", accentPalette[accent].soft)}>
              {extLabel}
            </span>
          )}
          <ChevronDown size={14} aria-hidden className="shrink-0" />
        </Button>
      }
    >
      <FileList {...props} />
    </Popover>
  );
}

function FileList({
  files,
  currentPath,
  onSelect,
  onCreate,
  onBrowse,
  accent = "sky",
  emptyHint,
}: FileSwitcherProps) {
  const [search, setSearch] = useState("");
  const wanted = search.toLowerCase();
  // The line feed keeps a search from matching across the end of the name and the start of the
  // path: "pysrc" doesn't find "a.py" in "src/a.py". An empty search finds every file.
  const found = files.filter(({ name, relPath }) => `${name}\n${relPath}`.toLowerCase().includes(wanted));
  // The arrow keys get a selector for the search field and the rows alone; the two buttons at the
  // bottom lack `data-file`. Of 250 files found, 200 get a row and the last line says "50 more".
  return (
    <div
      className="flex min-h-0 flex-col"
      onKeyDown={(event) => walkWithArrows(event, "input, button[data-file]")}
    >
      <div className="p-2">
        <SearchField autoFocus label="Search project files…" value={search} onValue={setSearch} />
      </div>
      <div className="min-h-0 flex-1 overflow-y-auto px-1">
        {found.length === 0 && <p className="px-2 py-3 text-secondary text-faint">{emptyHint}</p>}
        {found.slice(0, MOST_ROWS).map((file) => {
          const isCurrent = currentPath !== undefined && pathKey(file.path) === pathKey(currentPath);
          // Every row has a border, transparent unless it is current, so that the mark doesn't
          // shift the text. `|| undefined` leaves `aria-current` out of the other rows.
          return (
            <button
              key={file.path}
              type="button"
              data-file
              aria-current={isCurrent || undefined}
              onClick={() => onSelect(file)}
              className={classNames(
                "flex w-full items-center gap-2 rounded border px-2 py-1 text-left",
                isCurrent ? accentPalette[accent].soft : "border-transparent hover:bg-ink/6",
              )}
            >
              <span className="min-w-0 flex-1">
                <span className="block truncate">{file.name}</span>
                <span className="block truncate font-mono text-[11px] text-faint">{file.relPath}</span>
              </span>
              {isCurrent && <Check size={14} aria-hidden />}
            </button>
          );
        })}
        {found.length > MOST_ROWS && (
          <p className="px-2 py-2 text-secondary text-faint">
            {found.length - MOST_ROWS} more. Type to find them.
          </p>
        )}
      </div>
      <div className="flex gap-1 border-t border-hairline p-1">
        <Button look="quiet" small icon={FilePlus} onClick={onCreate}>
          New file
        </Button>
        <Button look="quiet" small icon={FolderOpen} onClick={onBrowse}>
          Open…
        </Button>
      </div>
    </div>
  );
}
