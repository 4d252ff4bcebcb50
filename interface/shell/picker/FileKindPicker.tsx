import { ArrowLeft, ChevronRight, FileText, Folder, Plus } from "lucide-react";
import { useEffect, useMemo, useState, type ComponentType, type ReactElement, type ReactNode } from "react";
import type { FileTreeNode } from "../../../bridge/files";
import { accentPalette } from "../../shared/accents/accents";
import { bridge } from "../../shared/bridge/bridge";
import { classNames, IconButton, SearchField, walkWithArrows } from "../../shared/controls";
import { Popover } from "../../shared/menus";
import { documentKinds, type DocumentKind } from "./documentKinds";
import { filesOfKind, flatFiles, groupByFolder, matchingFiles } from "./fileGroups";

/** More than anybody reads through; typing finds the others. */
const MOST_SHOWN = 300;

export interface FileKindPickerProps {
  /** The button that opens it. */
  children: ReactElement;
  /** With a single kind the picker starts in that kind's files. */
  kinds: DocumentKind[];
  heading: string;
  projectPath: string | null;
  onOpenFile(file: FileTreeNode): void;
  /** How a new document of a kind is begun; kinds without one offer only what is there. */
  createHandlers: Partial<Record<DocumentKind, () => void>>;
  /** Further entries below the kinds. */
  RootFooter?: ComponentType<{ onClose(): void }>;
}

/** Opens or begins a document of a chosen kind. */
export function FileKindPicker({ children, kinds, heading, RootFooter, ...rest }: FileKindPickerProps) {
  const [isOpen, setIsOpen] = useState(false);
  const onlyKind = kinds.length === 1 ? kinds[0] : undefined;
  const [chosen, setChosen] = useState<DocumentKind | null>(null);
  const kind = onlyKind ?? chosen;
  const files = useProjectFiles(isOpen && kind !== null ? rest.projectPath : null);

  function change(open: boolean): void {
    setIsOpen(open);
    if (open) setChosen(null);
  }
  const close = (): void => change(false);

  return (
    <Popover
      label={heading}
      trigger={children}
      open={isOpen}
      onOpenChange={change}
      className="w-72"
      onEscape={() => {
        const goesBack = !onlyKind && chosen !== null;
        if (goesBack) setChosen(null);
        return goesBack;
      }}
    >
      {kind ? (
        <KindFiles
          key={kind}
          kind={kind}
          files={files}
          onBack={onlyKind ? undefined : () => setChosen(null)}
          onClose={close}
          {...rest}
        />
      ) : (
        <div className="p-1.5" onKeyDown={(event) => walkWithArrows(event, "button")}>
          <h3 className="px-2 pt-1 pb-1.5 text-secondary font-medium text-faint">{heading}</h3>
          {kinds.map((kind) => (
            <KindEntry key={kind} kind={kind} onChoose={() => setChosen(kind)} />
          ))}
          {RootFooter && <RootFooter onClose={close} />}
        </div>
      )}
    </Popover>
  );
}

/** The project's files, read once for each opening; null while that goes on. */
function useProjectFiles(projectPath: string | null): FileTreeNode[] | null {
  const [files, setFiles] = useState<FileTreeNode[] | null>(null);
  useEffect(() => {
    if (!projectPath) return;
    let isWanted = true;
    const read = async (): Promise<FileTreeNode[]> => (await bridge().readDirectory?.(projectPath)) ?? [];
    read().then(
      (tree) => isWanted && setFiles(flatFiles(tree)),
      () => isWanted && setFiles([]),
    );
    return () => {
      isWanted = false;
      setFiles(null);
    };
  }, [projectPath]);
  return files;
}

function KindEntry({ kind, onChoose }: { kind: DocumentKind; onChoose(): void }) {
  const { label, about, glyph, accent } = documentKinds[kind];
  return (
    <PickerEntry
      glyph={glyph}
      chip={accentPalette[accent].chip}
      label={label}
      about={about}
      className={classNames(accentPalette[accent].hover, accentPalette[accent].groupText)}
      onClick={onChoose}
      end={<ChevronRight size={14} aria-hidden className="text-faint" />}
    />
  );
}

/** A line of the picker with a glyph, a name and a word about it. */
export function PickerEntry({
  glyph,
  chip,
  label,
  about,
  end,
  className,
  onClick,
}: {
  glyph: ReactNode;
  /** Classes of the glyph's ground. */
  chip: string;
  label: string;
  about?: string;
  end?: ReactNode;
  className?: string;
  onClick(): void;
}) {
  return (
    <button
      type="button"
      onClick={onClick}
      className={classNames(
        "group flex w-full items-center gap-2.5 rounded-md px-2 py-1.5 text-left",
        className ?? "hover:bg-ink/5",
      )}
    >
      <span
        aria-hidden
        className={classNames("flex size-7 shrink-0 items-center justify-center rounded-md", chip)}
      >
        {glyph}
      </span>
      <span className="min-w-0 flex-1">
        <span className="block truncate font-medium">{label}</span>
        {about && <span className="block truncate text-secondary text-faint">{about}</span>}
      </span>
      {end}
    </button>
  );
}

function KindFiles({
  kind,
  files,
  projectPath,
  createHandlers,
  onOpenFile,
  onBack,
  onClose,
}: Pick<FileKindPickerProps, "projectPath" | "createHandlers" | "onOpenFile"> & {
  kind: DocumentKind;
  files: FileTreeNode[] | null;
  onBack?(): void;
  onClose(): void;
}) {
  const [filter, setFilter] = useState("");
  const { label, extensions, createLabel, accent } = documentKinds[kind];
  const ofKind = useMemo(() => filesOfKind(files ?? [], extensions), [files, extensions]);
  const found = matchingFiles(ofKind, filter);
  const groups = groupByFolder(found.slice(0, MOST_SHOWN), projectPath ?? "");
  const isReading = projectPath !== null && files === null;
  const create = createHandlers[kind];

  function open(file: FileTreeNode): void {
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
