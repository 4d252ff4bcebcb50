/*
 * Lists the open tabs and turns mouse, wheel, keyboard and context menu into changes of the tab
 * store. The store supplies order and active tab, the drag hook supplies the dragged id and the
 * gap where it would land, and both are broken down into plain props for each tab. Closing is left
 * to the caller's `onClose`.
 */
import { useEffect, useRef, type KeyboardEvent } from "react";
import { MenuArea } from "../../shared/menus";
import { focusPane } from "../panes/paneFocus";
import { TabItem } from "./TabItem";
import { tabMenu } from "./tabMenu";
import { activeTab, validSplit } from "./tabs";
import { useTabDrag } from "./useTabDrag";
import { tabs as change, useTabs } from "./useTabs";

/**
 * A tab's basis of 190 pixels plus the gap of one; three tabs ask for 573.
 */
const TAB_WIDTH = 191;
/** With more tabs than this each has room for a few letters only. */
const CROWDED = 14;

/**
 * Used for clicks: the pane gets the focus too, unlike with the arrow keys, where it stays in the
 * strip.
 */
function select(id: string): void {
  change.activate(id);
  focusPane(id);
}

/** The open tabs in their order. `onClose` may ask before a tab goes. */
export function TabStrip({ onClose }: { onClose(id: string): void }) {
  const state = useTabs();
  const { tabs } = state;
  const split = validSplit(state);
  const { dragged, gap, onDragStart, strip } = useTabDrag();
  const list = useRef<HTMLDivElement>(null);
  // A ref suffices, as the id is read only when the menu asks for its entries.
  const menuTab = useRef<string | null>(null);
  const activeId = activeTab(tabs)?.id;

  // Runs again on resize, because a narrower strip can push the active tab out of sight.
  useEffect(() => {
    if (!activeId) return;
    const show = (): void =>
      document.getElementById(`tab-${activeId}`)?.scrollIntoView({ inline: "nearest" });
    show();
    window.addEventListener("resize", show);
    return () => window.removeEventListener("resize", show);
  }, [activeId]);

  function onKeyDown(event: KeyboardEvent): void {
    // Is -1 without an active tab; both arrows then lead to the first one.
    const index = tabs.findIndex((tab) => tab.id === activeId);
    const targets: Record<string, number> = {
      ArrowLeft: Math.max(0, index - 1),
      ArrowRight: Math.min(tabs.length - 1, index + 1),
      Home: 0,
      End: tabs.length - 1,
    };
    // Any other key looks up index -1, which gives undefined, so the event passes on with its
    // default intact.
    const target = tabs[targets[event.key] ?? -1];
    if (event.key === "Delete" && activeId) onClose(activeId);
    else if (target) change.activate(target.id);
    else return;
    event.preventDefault();
    // Waits a frame so that the newly selected tab has been rendered before it is looked up and
    // focused.
    requestAnimationFrame(() => list.current?.querySelector<HTMLElement>("[aria-selected=true]")?.focus());
  }

  const menuEntries = () => {
    // The tab may have gone since the right-click; the menu is then empty.
    const tab = tabs.find((tab) => tab.id === menuTab.current);
    return tab ? tabMenu(tab, tabs, split, onClose) : [];
  };

  return (
    <MenuArea entries={menuEntries}>
      <div
        ref={list}
        role="tablist"
        aria-label="Open tabs"
        data-crowded={tabs.length > CROWDED || undefined}
        {...strip}
        onKeyDown={onKeyDown}
        onWheel={(event) => event.currentTarget.scrollBy({ left: event.deltaY })}
        onContextMenuCapture={(event) => {
          // Runs in the capture phase, so the id is stored before the surrounding menu handles the
          // event.
          const target = event.target instanceof Element ? event.target.closest("[data-tab]") : null;
          menuTab.current = target?.getAttribute("data-tab") ?? null;
          // A right-click between the tabs goes no further, as there is no tab to act on.
          if (!target) event.stopPropagation();
        }}
        // The width that all tabs would like; with less room they share what there is.
        style={{ flexBasis: tabs.length * TAB_WIDTH }}
        className="flex min-w-0 items-end gap-px self-end overflow-x-auto [scrollbar-width:none]"
      >
        {tabs.map((tab, index) => (
          <TabItem
            key={tab.id}
            tab={tab}
            isSplit={split !== null && [split.left, split.right].includes(tab.id)}
            isDragged={dragged === tab.id}
            dropEdge={gap === index ? "left" : gap === index + 1 ? "right" : null}
            onSelect={select}
            onClose={onClose}
            onDragStart={onDragStart}
          />
        ))}
      </div>
    </MenuArea>
  );
}
