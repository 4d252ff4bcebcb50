/*
 * Chooses the small picture before a tab's title: a browser tab shows its site's icon as long as
 * that address has not failed, and everything else gets an icon by kind. Failed addresses are
 * shared by all tabs, outside React's state.
 */
import {
  BookMarked,
  FileCode,
  FileText,
  Globe,
  Notebook,
  NotebookPen,
  SquareTerminal,
  type LucideIcon,
} from "lucide-react";
import { useState, type ComponentType } from "react";
import { tabAccentClasses } from "../../shared/accents/accents";
import { classNames } from "../../shared/controls";
import { AppLogo } from "../../shared/icons/AppLogo";
import { TexGlyph } from "../../shared/icons/TexGlyph";
import type { TabKind, WorkspaceTab } from "./tabs";

/**
 * Partial on purpose of the type: a kind without an entry is drawn with the general `FileText`
 * icon.
 */
const ICONS: Partial<Record<TabKind, LucideIcon | ComponentType<{ size?: number }>>> = {
  browser: Globe,
  code: FileCode,
  python: FileCode,
  latex: TexGlyph,
  notebook: Notebook,
  jupyter: Notebook,
  note: NotebookPen,
  scratchpad: NotebookPen,
  terminal: SquareTerminal,
  references: BookMarked,
  chat: AppLogo,
};

/** Addresses of site icons that could not be loaded; each is tried once. */
const failedFavicons = new Set<string>();

/** The mark of a tab's kind, or the icon of the site that it shows. */
export function TabIcon({ tab, muted }: { tab: WorkspaceTab; muted?: boolean }) {
  // The count itself is never read; raising it forces a render, since React does not notice a
  // change to the shared set.
  const [, setFailed] = useState(0);
  if (tab.type === "browser" && tab.favicon && !failedFavicons.has(tab.favicon)) {
    // A constant keeps its narrowed type inside the error handler, where `tab.favicon` could be
    // undefined again.
    const address = tab.favicon;
    return (
      <img
        src={address}
        alt=""
        width={12}
        height={12}
        className={classNames("shrink-0", muted && "opacity-60")}
        onError={() => {
          failedFavicons.add(address);
          setFailed((count) => count + 1);
        }}
      />
    );
  }
  // Also reached by a browser tab with no icon or a failed one, which then shows the globe.
  const Icon = ICONS[tab.type] ?? FileText;
  return (
    <span className={classNames("shrink-0", muted ? "text-faint" : tabAccentClasses(tab.type).icon)}>
      <Icon size={12} />
    </span>
  );
}
