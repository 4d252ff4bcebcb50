/*
 * Shows a section's number, title, collapse button and menu, and serves as the handle for dragging
 * it. Changes to the notebook go to the canvas's sections; the drag is only reported to the
 * parent, which tracks it. The title being typed is held here until Enter commits it.
 */
import { ChevronDown, ChevronRight, Ellipsis } from "lucide-react";
import { useState } from "react";
import { classNames, fieldLook, IconButton } from "../../shared/controls";
import { Menu } from "../../shared/menus";
import type { LaidOutCell } from "../model/cells";
import { useCanvas } from "../state/canvas";

/**
 * Added for each level of depth: at depth 2 the left padding is 12 + 36 = 48.
 */
const INDENT = 18;

/** Stays in view while its section is scrolled. */
export function SectionHeader({
  cell,
  isFirst,
  isActive,
  isPlain,
  isBusy,
  onDragStart,
  onDragEnd,
}: {
  cell: LaidOutCell;
  isFirst: boolean;
  /**
   * Not marked while the header is plain.
   */
  isActive: boolean;
  /** The notebook's only section, without a name: the header is paper to write on, but for its controls. */
  isPlain: boolean;
  /**
   * Disables only the menu button here; collapsing and typing a title still work.
   */
  isBusy: boolean;
  onDragStart(): void;
  onDragEnd(): void;
}) {
  const { sections } = useCanvas();
  // Null while the title is not being edited. An empty string is an edit in progress, so the
  // checks compare with null and not for truthiness. Editing also turns dragging off, so that text
  // can be selected with the pointer.
  const [title, setTitle] = useState<string | null>(null);
  const rename = (): void => setTitle(cell.title ?? "");
  return (
    <header
      data-tip={isPlain ? undefined : "Drag to move this section"}
      draggable={!isPlain && title === null}
      onDragStart={(event) => {
        event.dataTransfer.effectAllowed = "move";
        // Some browsers start no drag unless data is set. The section's id does not travel here;
        // the parent remembers it from onDragStart.
        event.dataTransfer.setData("text/plain", "");
        onDragStart();
      }}
      onDragEnd={onDragEnd}
      onClick={(event) => {
        // Looks upwards from the target, because a click on a button often lands on the icon
        // inside it. Collapsing a section or typing its title therefore does not activate it.
        if (!(event.target as Element).closest("button,input")) sections.activate(cell.id);
      }}
      style={{ paddingLeft: 12 + cell.depth * INDENT }}
      className={classNames(
        "mx-px flex h-10 items-center gap-1.5 rounded-t-md pr-2",
        isPlain ? "text-faint *:pointer-events-auto" : isActive ? "bg-indigo-50" : "bg-page",
      )}
    >
      <IconButton
        small
        icon={cell.collapsed ? ChevronRight : ChevronDown}
        label={cell.collapsed ? "Expand" : "Collapse"}
        aria-expanded={!cell.collapsed}
        onClick={() => sections.toggleCollapsed(cell.id)}
      />
      <span
        className={classNames(
          "min-w-5 text-center text-secondary tabular-nums",
          isActive && !isPlain ? "font-semibold text-indigo-700" : "text-faint",
        )}
      >
        {cell.ordinal}
      </span>
      {title === null ? (
        <span
          data-tip="Double-click to rename this cell"
          onDoubleClick={rename}
          className={classNames(
            "min-w-0 truncate",
            isPlain ? "mr-auto" : "flex-1",
            cell.title ? "font-medium" : "text-faint italic",
          )}
        >
          {cell.title || "Untitled"}
        </span>
      ) : (
        <input
          aria-label="Section title"
          autoFocus
          value={title}
          onChange={(event) => setTitle(event.target.value)}
          onBlur={() => setTitle(null)}
          onKeyDown={(event) => {
            // Keeps typing from setting off key handlers further up.
            event.stopPropagation();
            // Escape drops the text, as does leaving the field; only Enter renames.
            if (event.key === "Escape") setTitle(null);
            if (event.key !== "Enter") return;
            setTitle(null);
            // The title here is the one from this render, so closing the field just before does
            // not lose the text.
            void sections.rename(cell.id, title);
          }}
          className={classNames(fieldLook, "h-7 flex-1")}
        />
      )}
      <Menu
        align="end"
        entries={[
          !isFirst && { label: "Merge with previous", onSelect: () => void sections.merge(cell.id) },
          // The menu gives the focus back to its button first.
          { label: "Rename section", onSelect: () => setTimeout(rename) },
          {
            label: "Delete cell",
            about: "Removes the section and everything in it",
            danger: true,
            onSelect: () => void sections.remove(cell.id),
          },
        ]}
      >
        <IconButton small icon={Ellipsis} label="Section actions" disabled={isBusy} />
      </Menu>
    </header>
  );
}
