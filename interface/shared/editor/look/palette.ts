/** The neutral colours of every source editor. */
export const editorPalette = {
  paper: "#fdfdfc",
  paperSubtle: "#f7f7f4",
  gutter: "#faf9f6",
  gutterText: "#a8a29e",
  gutterActive: "#57534e",
  ink: "#1a1c1e",
  inkMuted: "#5f6368",
  border: "#e7e5e0",
  selectionMatch: "rgba(245, 158, 11, 0.20)",
  matchingBracket: "rgba(245, 158, 11, 0.28)",
  indentGuide: "#ece9e4",
  indentGuideActive: "#cdc8c0",
} as const;

export interface EditorAccent {
  hex: string;
  selection: string;
  /**
   * Has to stay translucent: CodeMirror draws the selection behind the lines, and a solid colour
   * would hide it in the cursor's line.
   */
  activeLine: string;
  softBg: string;
  softBorder: string;
}

/**
 * With `satisfies`, each accent is checked for its fields while the names stay known to the
 * compiler, so a misspelt accent is an error.
 */
export const editorAccents = {
  sky: {
    hex: "#0284c7",
    selection: "rgba(2, 132, 199, 0.16)",
    activeLine: "rgba(2, 132, 199, 0.035)",
    softBg: "#e0f2fe",
    softBorder: "#bae6fd",
  },
  emerald: {
    hex: "#059669",
    selection: "rgba(5, 150, 105, 0.16)",
    activeLine: "rgba(5, 150, 105, 0.035)",
    softBg: "#d1fae5",
    softBorder: "#a7f3d0",
  },
} satisfies Record<string, EditorAccent>;

/**
 * The browser takes each character from the first family that has it, so the order matters.
 */
export const editorFontStack =
  '"Emoji", ui-monospace, "JetBrains Mono", "Cascadia Code", SFMono-Regular, Menlo, Monaco, Consolas, monospace';

/** For prose in an editor's tooltips. */
export const editorProseFont = "'Inter Variable', system-ui, sans-serif";
