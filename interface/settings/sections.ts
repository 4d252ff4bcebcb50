export type SettingsPage = "latex" | "providers" | "about";

export interface SettingsSectionInfo {
  id: SettingsPage;
  title: string;
  /** What the page is for. */
  blurb: string;
}

/** The pages, in the order of the list beside them. */
export const settingsSections: readonly SettingsSectionInfo[] = [
  {
    id: "latex",
    title: "Notebook → LaTeX",
    blurb: "Which model reads your handwriting and edits your LaTeX, and where your pages go.",
  },
  { id: "providers", title: "Providers", blurb: "Your keys, and which models each provider offers." },
  { id: "about", title: "About", blurb: "Version, updates, and where your data lives." },
];
