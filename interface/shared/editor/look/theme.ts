/*
 * Builds the look of the source editors as CodeMirror extensions. `editorTheme` turns an accent
 * into CSS rules: the neutral colours come from the palette, while the cursor, the selection, the
 * active line and what is hovered or chosen take the accent. The theme covers the editor's own
 * parts and a highlight style the words of the text, so each exported list joins the two. The
 * lists are made once, when the module loads. Use them again rather than calling `editorTheme` for
 * each editor, since every call makes a new class with its own copy of all the rules.
 */
import { syntaxHighlighting } from "@codemirror/language";
import type { Extension } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { completionIcons } from "./completionIcons";
import { codeHighlightStyle, latexHighlightStyle } from "./highlightStyles";
import {
  editorAccents,
  editorFontStack,
  editorPalette as palette,
  editorProseFont,
  type EditorAccent,
} from "./palette";

/**
 * The same amber as the palette's `selectionMatch`, but stronger, 0.28 against 0.20, so that what
 * was searched for stands out from mere repetitions of the selected text.
 */
const SEARCH_MATCH = "rgba(245, 158, 11, 0.28)";
/**
 * CodeMirror gives the selected match both classes. The two rules weigh the same, so the one for
 * the selected match has to come after the general one in the theme below.
 */
const SELECTED_MATCH = "rgba(245, 158, 11, 0.55)";

/** The look of a source editor: the same for all of them but for its accent. */
export function editorTheme(accent: EditorAccent): Extension {
  // Shared by text fields, buttons and the actions of diagnostics. Spread it first in a rule, so
  // that the rule's own entries win. `backgroundImage: "none"` takes away the gradient that
  // CodeMirror gives its buttons, which would otherwise cover the background colour, on hover as
  // well.
  const field = {
    border: `1px solid ${palette.border}`,
    borderRadius: "8px",
    backgroundColor: "#ffffff",
    backgroundImage: "none",
    color: palette.ink,
  };
  // "&" stands for the editor's outermost element; the other selectors apply only within it. Some
  // sizes depend on each other: 13px of text times a line height of 1.65 gives the 21.45px of the
  // line numbers, so change them together. The list of completions holds 15 rows of 24px and twice
  // 4px of padding, which makes 368px. The long selector for the selection repeats CodeMirror's
  // own for a focused editor; a shorter one alone would lose to it, and the accent would vanish as
  // soon as the editor has the focus.
  return EditorView.theme({
    "&": { backgroundColor: palette.paper, color: palette.ink, fontSize: "13px" },
    // Only the editor: what opens at its cursor may stand in a box of the same look elsewhere in the page.
    "&.cm-editor": { height: "100%" },
    "&.cm-focused": { outline: "none" },
    ".cm-scroller": { fontFamily: editorFontStack, lineHeight: "1.65" },
    ".cm-content": { fontFamily: editorFontStack, padding: "12px 0", caretColor: accent.hex },

    ".cm-gutters": {
      backgroundColor: palette.gutter,
      color: palette.gutterText,
      border: "none",
      borderRight: `1px solid ${palette.border}`,
      fontSize: "11px",
      fontVariantNumeric: "tabular-nums",
    },
    // As high as a line of the text, so that the smaller numbers stand in its middle.
    ".cm-lineNumbers .cm-gutterElement": { minWidth: "34px", lineHeight: "21.45px" },
    ".cm-activeLineGutter": {
      backgroundColor: "transparent",
      color: palette.gutterActive,
      fontWeight: "700",
    },
    ".cm-foldGutter .cm-gutterElement": { color: "#c4c1bb", cursor: "pointer" },
    ".cm-foldGutter .cm-gutterElement:hover": { color: accent.hex },
    ".cm-foldPlaceholder": {
      backgroundColor: accent.softBg,
      border: `1px solid ${accent.softBorder}`,
      color: accent.hex,
      fontSize: "11px",
      borderRadius: "6px",
      padding: "0 6px",
      margin: "0 4px",
    },

    ".cm-activeLine": { backgroundColor: accent.activeLine },
    "&.cm-focused > .cm-scroller > .cm-selectionLayer .cm-selectionBackground, .cm-selectionBackground": {
      backgroundColor: accent.selection,
    },
    ".cm-selectionMatch": { backgroundColor: palette.selectionMatch },
    "&.cm-focused .cm-matchingBracket": { backgroundColor: palette.matchingBracket },
    "&.cm-focused .cm-nonmatchingBracket": { backgroundColor: "rgba(220, 38, 38, 0.16)" },
    ".cm-cursor, .cm-dropCursor": { borderLeft: `2px solid ${accent.hex}` },

    ".cm-tooltip": {
      backgroundColor: "#ffffff",
      border: `1px solid ${palette.border}`,
      borderRadius: "12px",
      boxShadow: "0 8px 24px rgba(26, 28, 30, 0.10)",
      overflow: "hidden",
    },
    ".cm-tooltip.cm-tooltip-autocomplete > ul": {
      fontFamily: editorFontStack,
      fontSize: "12px",
      maxHeight: "calc(15 * 24px + 8px)",
      padding: "4px",
    },
    ".cm-tooltip.cm-tooltip-autocomplete > ul > li": {
      display: "flex",
      alignItems: "center",
      gap: "6px",
      minHeight: "24px",
      padding: "2px 8px",
      borderRadius: "8px",
    },
    ".cm-tooltip.cm-tooltip-autocomplete > ul > li[aria-selected]": {
      backgroundColor: accent.softBg,
      color: palette.ink,
    },
    ".cm-completionDetail": {
      marginLeft: "auto",
      paddingLeft: "12px",
      fontSize: "10px",
      fontStyle: "normal",
      color: "#9ca3af",
    },
    ".cm-completionMatchedText": { color: accent.hex, fontWeight: "700", textDecoration: "none" },
    ...completionIcons,
    ".cm-tooltip.cm-completionInfo": {
      fontFamily: editorProseFont,
      fontSize: "11px",
      color: palette.inkMuted,
      maxWidth: "280px",
      padding: "8px 10px",
    },

    ".cm-snippetField": { backgroundColor: accent.selection },
    ".cm-snippetFieldPosition": { borderLeft: `1.6px solid ${accent.hex}` },

    ".cm-panels": { backgroundColor: palette.paperSubtle, color: palette.ink, zIndex: "10" },
    ".cm-panels-top": { borderBottom: `1px solid ${palette.border}` },
    ".cm-panels-bottom": { borderTop: `1px solid ${palette.border}` },
    ".cm-panel": { fontSize: "11px" },
    ".cm-panel.cm-search": { padding: "6px 32px 6px 8px" },
    ".cm-panel.cm-search label": {
      display: "inline-flex",
      alignItems: "center",
      verticalAlign: "middle",
      gap: "4px",
      marginRight: "8px",
      fontSize: "11px",
    },
    ".cm-panel.cm-search input[type=checkbox]": { margin: "0", accentColor: accent.hex },
    ".cm-textfield": { ...field, fontSize: "11px", padding: "3px 8px" },
    ".cm-textfield:focus": { borderColor: accent.hex, outline: "none" },
    ".cm-button": { ...field, fontSize: "11px", padding: "3px 10px" },
    ".cm-button:hover": { backgroundColor: accent.softBg },
    ".cm-dialog": { fontSize: "11px", color: palette.inkMuted, padding: "6px 32px 6px 8px" },
    ".cm-dialog label": { fontSize: "11px" },
    ".cm-dialog input": { fontFamily: editorFontStack, fontSize: "11.5px", width: "11em" },
    ".cm-dialog-close, .cm-panel.cm-search [name=close]": {
      top: "50%",
      right: "8px",
      transform: "translateY(-50%)",
      fontSize: "16px",
      color: palette.gutterText,
    },
    ".cm-dialog-close:hover, .cm-panel.cm-search [name=close]:hover": { color: palette.ink },

    ".cm-searchMatch": { backgroundColor: SEARCH_MATCH },
    ".cm-searchMatch-selected": { backgroundColor: SELECTED_MATCH },

    ".cm-gutter-lint .cm-gutterElement": { padding: "5px 3px 0" },
    ".cm-lintRange-error": { backgroundImage: "none", borderBottom: "2px dotted #dc2626" },
    ".cm-lintRange-warning": { backgroundImage: "none", borderBottom: "2px dotted #d97706" },
    ".cm-diagnostic": { fontFamily: editorProseFont, fontSize: "11px", padding: "6px 10px" },
    ".cm-diagnostic-error": { borderLeft: "3px solid #dc2626" },
    ".cm-diagnostic-warning": { borderLeft: "3px solid #d97706" },
    ".cm-diagnosticSource": { fontSize: "10px", color: palette.inkMuted, opacity: "1" },
    ".cm-diagnosticAction": {
      ...field,
      fontSize: "11px",
      padding: "2px 8px",
      marginLeft: "8px",
    },
    ".cm-diagnosticAction:hover": { backgroundColor: accent.softBg },
  });
}

/** For the code editor and Jupyter cells. */
export const codeEditorExtensions: Extension = [
  editorTheme(editorAccents.sky),
  syntaxHighlighting(codeHighlightStyle),
];

/**
 * For LaTeX sources, with the emerald accent and the table of LaTeX colours. CodeMirror takes a
 * nested list as one extension, so an editor can add this beside its others. The highlight style
 * isn't registered as a fallback, so it replaces any that is. Use one of the two lists in an
 * editor, not both.
 */
export const latexEditorExtensions: Extension = [
  editorTheme(editorAccents.emerald),
  syntaxHighlighting(latexHighlightStyle),
];
