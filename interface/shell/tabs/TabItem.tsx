/*
 * Draws one tab and reports clicks, closing and the start of a drag by the tab's id. It keeps no
 * state: selection is read from the tab itself, while split, drag and drop marks are worked out by
 * the strip.
 */
import { Columns2, X } from "lucide-react";
import { memo, type DragEvent } from "react";
import { tabAccentClasses } from "../../shared/accents/accents";
import { classNames, IconButton } from "../../shared/controls";
import { TabIcon } from "./TabIcon";
import type { WorkspaceTab } from "./tabs";

interface TabItemProps {
  tab: WorkspaceTab;
  /** One of the two that are shown side by side. */
  isSplit: boolean;
  /**
   * This tab is the one being dragged; it fades and shows no drop mark.
   */
  isDragged: boolean;
  /** Where a dragged tab would land. */
  dropEdge: "left" | "right" | null;
  /**
   * The callbacks take the id, so the strip can pass the same functions to every tab instead of a
   * new closure for each.
   */
  onSelect(id: string): void;
  onClose(id: string): void;
  onDragStart(event: DragEvent, id: string): void;
}

/**
 * Memoised, so a tab is drawn again only when one of its props changes; this works only while the
 * strip passes callbacks that keep their identity.
 */
export const TabItem = memo(function TabItem({
  tab,
  isSplit,
  isDragged,
  dropEdge,
  onSelect,
  onClose,
  onDragStart,
}: TabItemProps) {
  const isActive = tab.active === true;
  // Only the active tab is in the Tab key's order; the others have -1 and are reached with the
  // arrow keys that the strip handles. Pressing the middle button is cancelled on mouse down
  // because browsers may start autoscrolling there, before the click that closes the tab.
  return (
    <div
      role="tab"
      id={`tab-${tab.id}`}
      data-tab={tab.id}
      data-tip={tab.title}
      aria-selected={isActive}
      aria-label={isSplit ? `${tab.title}, shown side by side` : tab.title}
      tabIndex={isActive ? 0 : -1}
      draggable
      onDragStart={(event) => onDragStart(event, tab.id)}
      onClick={() => onSelect(tab.id)}
      onMouseDown={(event) => event.button === 1 && event.preventDefault()}
      onAuxClick={(event) => {
        // This event also comes from the right button, which must not close the tab.
        if (event.button !== 1) return;
        event.preventDefault();
        onClose(tab.id);
      }}
      className={classNames(
        "group relative flex h-8 shrink grow-0 basis-[190px] items-center gap-1.5 rounded-t-md pr-1 pl-2.5 select-none",
        isActive
          ? "min-w-32 bg-page font-medium shadow-[0_0_0_1px_var(--color-hairline)]"
          : "min-w-[46px] text-soft hover:bg-ink/5",
        isDragged && "opacity-40",
      )}
    >
      {isActive && (
        <span
          className={classNames("absolute inset-x-0 bottom-0 z-10 h-0.5", tabAccentClasses(tab.type).rule)}
        />
      )}
      {dropEdge && !isDragged && (
        <span
          className={classNames(
            "absolute inset-y-1 w-0.5 rounded-full bg-emerald-600",
            dropEdge === "left" ? "-left-px" : "-right-px",
          )}
        />
      )}
      <TabIcon tab={tab} muted={!isActive} />
      {/* Where hardly a letter fits, an ellipsis would take its place. */}
      <span className="min-w-0 flex-1 truncate text-secondary in-data-crowded:text-clip">{tab.title}</span>
      {isSplit && <Columns2 size={12} aria-hidden className="shrink-0 text-faint" />}
      <IconButton
        icon={X}
        label="Close tab"
        small
        tabIndex={-1}
        // A narrow tab is there to be chosen; its close button would lie over the next one.
        className={classNames("size-5", !isActive && "not-group-hover:hidden @max-[72px]:hidden")}
        onClick={(event) => {
          // Otherwise the click would bubble to the tab and select the one that is being closed.
          event.stopPropagation();
          onClose(tab.id);
        }}
      />
    </div>
  );
});
