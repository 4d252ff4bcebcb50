import { lazyPane } from "../shared/panes/lazyPane";

export type { SettingsPage } from "./sections";

/** The settings of the application. Preload it, so that it opens whole. */
export const SettingsDialog = lazyPane("Loading settings", () => import("./SettingsDialog"));
