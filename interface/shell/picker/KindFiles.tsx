/*
 * Lists the project's files of one kind, grouped by folder, with a field that filters them and a
 * button that begins a new document. The files run through a chain on their way to the page: those
 * of the kind in name order, those that match the filter, the first 300 of these, then the groups.
 * The component reads nothing itself; its parent passes the files, or null while they are being
 * read. Opening or creating closes the picker first and then calls the parent's handler.
 */
import { ArrowLeft, FileText, Folder, Plus } from "lucide-react";
import { useMemo, useState } from "react";
import type { FileTreeNode } from "../../../bridge/files";
import { accentPalette } from "../../shared/accents/accents";
import { classNames, IconButton, SearchField, walkWithArrows } from "../../shared/controls";
import { documentKinds, type DocumentKind } from "./documentKinds";
import { filesOfKind, groupByFolder, matchingFiles } from "./fileGroups";

/** More than anybody reads through; typing finds the others. */
const MOST_SHOWN = 300;

interface KindFilesProps {
  kind: DocumentKind;
  /** All files of the project; null while they are read. */
  files: FileTreeNode[] | null;
  /**
   * Null when no project is open, which the list tells apart from a project without such files.
   */
  projectPath: string | null;
  /**
   * A kind without a handler here gets no button for a new document.
   */
  createHandlers: Partial<Record<DocumentKind, () => void>>;
  onOpenFile(file: FileTreeNode): void;
  /**
   * Absent when the picker has a single kind; the Back button is then left out.
   */
  onBack?(): void;
  onClose(): void;
}

/** The project's documents of one kind, and the way to begin a new one. */
export function KindFiles({
  kind,
  files,
  projectPath,
  createHandlers,
  onOpenFile,
  onBack,
  onClose,
}: KindFilesProps) {
  // Starts empty for each kind, because the parent keys this component by kind and so mounts a new
  // one.
  const [filter, setFilter] = useState("");
  const { label, extensions, createLabel, accent } = documentKinds[kind];
  // Filtering by ending and sorting depend only on the files and the kind, so typing in the filter
  // does not repeat them.
  const ofKind = useMemo(() => filesOfKind(files ?? [], extensions), [files, extensions]);
  const found = matchingFiles(ofKind, filter);
  // The cut comes before the grouping and goes by file name, not by folder. With 350 matches, 300
  // are grouped, the header says 350 and the last line says 50 more. A folder's own count covers
  // only its files among those 300.
  const groups = groupByFolder(found.slice(0, MOST_SHOWN), projectPath ?? "");
  // Without a project the files stay null as well, so the path must be checked too; otherwise the
  // text would say "Reading project…" for good.
  const isReading = projectPath !== null && files === null;
  // The button needs both this handler and a createLabel, so a kind such as pdf, which has no
  // label, never shows it.
  const create = createHandlers[kind];

  function open(file: FileTreeNode): void {
    // The picker is told to close before the parent acts on the file; the button for a new
    // document keeps the same order.
    onClose();
    onOpenFile(file);
  }

  return (
    <div className="flex flex-col" onKeyDown={(event) => walkWithArrows(event, "[data-choice]")}>
      <header className="flex h-10 items-center gap-1 border-b border-hairline px-2">
        {onBack && <IconButton icon={ArrowLeft} label="Back" small onClick={onBack} />}
        <h3 className="min-w-0 flex-1 truncate px-1 font-medium">Open {label}</h3>
        <span className="px-1 text-secondary text-faint tabular-nums">{isReading ? "…" : found.length}</span>
      </header>
      <div className="flex flex-col gap-1.5 p-1.5">
        {createLabel && create && (
          <button
            type="button"
            className={classNames(
              "flex h-8 items-center gap-2 rounded-md px-2 text-left font-medium",
              accentPalette[accent].hover,
              accentPalette[accent].text,
            )}
            onClick={() => {
              onClose();
              create();
            }}
          >
            <Plus size={16} aria-hidden />
            {createLabel}
          </button>
        )}
        <SearchField
          autoFocus
          label={`Filter ${label.toLowerCase()} files…`}
          value={filter}
          onValue={setFilter}
          onKeyDown={(event) => {
            // Takes the first match by name across all folders, and does nothing while there is no
            // match.
            if (event.key === "Enter" && found[0]) open(found[0]);
          }}
        />
      </div>
      <div className="max-h-64 overflow-y-auto px-1.5 pb-1.5">
        {isReading && <p className="px-2 py-4 text-center text-faint">Reading project…</p>}
        {!isReading && found.length === 0 && (
          <p className="px-2 py-4 text-center text-faint">
            {projectPath ? `No ${label} files in this project yet.` : "Open a project to browse its files."}
          </p>
        )}
        {groups.map((group) => (
          <section key={group.label} aria-label={group.label}>
            <h4
              className="flex items-center gap-1.5 px-2 pt-2 pb-1 text-secondary text-faint"
              data-tip={group.label}
            >
              <Folder size={12} aria-hidden className="shrink-0" />
              <span className="min-w-0 flex-1 truncate">{group.label}</span>
              <span className="tabular-nums">{group.files.length}</span>
            </h4>
            {group.files.map((file) => (
              <button
                key={file.path}
                type="button"
                data-choice
                data-tip={file.path}
                onClick={() => open(file)}
                className="flex h-7 w-full items-center gap-2 rounded-md px-2 text-left hover:bg-ink/6"
              >
                <FileText size={14} aria-hidden className="shrink-0 text-faint" />
                <span className="truncate">{file.name}</span>
              </button>
            ))}
          </section>
        ))}
        {found.length > MOST_SHOWN && (
          <p className="px-2 py-2 text-secondary text-faint">
            {found.length - MOST_SHOWN} more. Type a part of the name to find them.
          </p>
        )}
      </div>
    </div>
  );
}
