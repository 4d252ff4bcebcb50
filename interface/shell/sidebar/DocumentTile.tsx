/*
 * Draws the coloured tiles of the sidebar. A document tile wraps a launch tile in a file picker
 * limited to one kind, so a click leads to a list of that kind, and the chosen file goes to
 * `openFile`. The plain launch tile knows nothing of documents and also serves for the browser and
 * the user's links.
 */
import type { ComponentProps } from "react";
import { accentPalette } from "../../shared/accents/accents";
import { classNames } from "../../shared/controls";
import { createHandlers } from "../create/useNewDocument";
import { documentKinds, type DocumentKind } from "../picker/documentKinds";
import { FileKindPicker } from "../picker/FileKindPicker";
import { openFile } from "../workspace/openThings";

/**
 * Typed as a full record, so a new document kind fails to compile until it has a tip here.
 */
const TIPS: Record<DocumentKind, string> = {
  notebook: "Open or create a handwritten notebook",
  latex: "Open or create a LaTeX document",
  pdf: "Open a PDF from this project",
  code: "Open or create a script",
  markdown: "Open or create a markdown note",
  jupyter: "Open or create a Jupyter notebook",
};

/** Opens the list of the project's documents of one kind. */
export function DocumentTile({
  kind,
  label,
  large,
  projectPath,
}: {
  kind: DocumentKind;
  /**
   * The name on the tile; the picker's heading takes its wording from `documentKinds` instead.
   */
  label: string;
  /**
   * Puts the glyph beside the name in a lower, wider tile rather than above it.
   */
  large?: boolean;
  projectPath: string;
}) {
  // Glyph and colour come from the shared table, so a tile matches its kind wherever that table is
  // used.
  const { glyph, accent } = documentKinds[kind];
  return (
    <FileKindPicker
      kinds={[kind]}
      heading={`Open ${documentKinds[kind].label}`}
      projectPath={projectPath}
      onOpenFile={openFile}
      createHandlers={createHandlers()}
    >
      <LaunchTile
        glyph={glyph}
        label={label}
        large={large}
        data-tip={TIPS[kind]}
        className={classNames(accentPalette[accent].tile, accentPalette[accent].tileText)}
      />
    </FileKindPicker>
  );
}

/** A small coloured button with a glyph above its name. */
export function LaunchTile({
  glyph,
  label,
  large,
  className,
  ...rest
}: Omit<ComponentProps<"button">, "children"> & { glyph: React.ReactNode; label: string; large?: boolean }) {
  // The remaining props are spread before `className`, which is taken out and merged last, so a
  // caller's colours add to the layout classes instead of replacing them. The ring for
  // `data-state=open` appears only if a wrapper passes that attribute down through these props.
  return (
    <button
      type="button"
      {...rest}
      className={classNames(
        "group flex min-w-0 items-center justify-center rounded-lg border font-medium hover:shadow-sm data-[state=open]:ring-2 data-[state=open]:ring-current/30",
        large ? "h-11 gap-2 text-control" : "h-[52px] flex-col gap-0.5 px-0.5 text-[11px]",
        className,
      )}
    >
      <span aria-hidden className={classNames("flex h-5 items-center", large ? "text-lg" : "text-[15px]")}>
        {glyph}
      </span>
      <span className="max-w-full truncate">{label}</span>
    </button>
  );
}
