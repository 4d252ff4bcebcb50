/*
 * Shows a popover with two steps: a list of document kinds, then the project's files of the chosen
 * kind. The state here holds whether it is open and which kind was chosen, and KindFiles does the
 * filtering and opening. The file tree is read only once a kind is showing, and is dropped when
 * the popover closes or the user steps back. With a single kind the first step is left out, and
 * with it the way back.
 */
import { ChevronRight } from "lucide-react";
import { useEffect, useState, type ComponentType, type ReactElement } from "react";
import type { FileTreeNode } from "../../../bridge/files";
import { accentPalette } from "../../shared/accents/accents";
import { bridge } from "../../shared/bridge/bridge";
import { classNames, walkWithArrows } from "../../shared/controls";
import { Popover } from "../../shared/menus";
import { documentKinds, type DocumentKind } from "./documentKinds";
import { flatFiles } from "./fileGroups";
import { KindFiles } from "./KindFiles";
import { PickerEntry } from "./PickerEntry";

export interface FileKindPickerProps {
  /** The button that opens it. */
  children: ReactElement;
  /** With a single kind the picker starts in that kind's files. */
  kinds: DocumentKind[];
  heading: string;
  /**
   * Null when there is no project; then nothing is read.
   */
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
  // For kinds ["pdf"] this is "pdf" and overrides whatever is chosen; for two or more, or none, it
  // is undefined and the choice counts.
  const onlyKind = kinds.length === 1 ? kinds[0] : undefined;
  const [chosen, setChosen] = useState<DocumentKind | null>(null);
  const kind = onlyKind ?? chosen;
  // Passing null keeps the hook idle while the popover is closed or still lists the kinds.
  // Stepping back also passes null, so the next kind chosen reads the folder afresh.
  const files = useProjectFiles(isOpen && kind !== null ? rest.projectPath : null);

  function change(open: boolean): void {
    setIsOpen(open);
    // Every opening starts at the list of kinds again, whatever was chosen the last time.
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
        // Escape first undoes the choice of a kind. The result tells the popover whether the key
        // was used for that; it is false at the list of kinds and for a picker of a single kind.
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
    // A read cannot be cancelled, so a result that arrives after closing or after a change of
    // project is ignored by this flag.
    let isWanted = true;
    // A bridge without readDirectory counts as an empty project. Being async, the function also
    // turns an error thrown at once into a rejection, which is handled below.
    const read = async (): Promise<FileTreeNode[]> => (await bridge().readDirectory?.(projectPath)) ?? [];
    // A failed read gives an empty list, not null, since null would show as reading without end.
    read().then(
      (tree) => isWanted && setFiles(flatFiles(tree)),
      () => isWanted && setFiles([]),
    );
    return () => {
      isWanted = false;
      // Back to null, so that files of an earlier reading never appear under the next one.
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
