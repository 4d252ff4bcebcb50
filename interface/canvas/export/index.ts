import type { ComponentType } from "react";

/** The top bar's "Copy" and "Export" buttons with their menus. */
export const ExportActions: ComponentType | null = null;

/** The status line's button for what was exported last. Shown while `lastExport` is set. */
export const ShareLastExport: ComponentType | null = null;
