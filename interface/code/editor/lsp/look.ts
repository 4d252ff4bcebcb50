import { EditorView } from "@codemirror/view";
import { editorFontStack, editorPalette, editorProseFont } from "../../../shared/editor";

/** How documentation from a language server looks in an editor's tooltips. */
export const documentationLook = EditorView.theme({
  ".cm-lsp-hover-tooltip, .cm-lsp-signature-tooltip": {
    maxWidth: "36rem",
    overflow: "auto",
    fontFamily: editorProseFont,
    fontSize: "12px",
    lineHeight: "1.5",
    color: editorPalette.ink,
  },
  ".cm-lsp-hover-tooltip": { maxHeight: "22rem", padding: "6px 10px" },
  // A problem and its fix stand above the documentation, however long that is.
  ".cm-tooltip-hover": { display: "flex", flexDirection: "column" },
  ".cm-lsp-hover-tooltip ~ .cm-tooltip-lint": {
    order: "-1",
    borderTop: "none",
    borderBottom: `1px solid ${editorPalette.border}`,
  },
  ".cm-lsp-signature-tooltip": {
    // The line above or below stays in view while its arguments are written.
    maxHeight: "12rem",
    padding: "8px 10px",
    "& .cm-lsp-signature": { fontFamily: editorFontStack },
    "& .cm-lsp-signature-num": {
      position: "static",
      float: "right",
      marginLeft: "12px",
      fontFamily: editorProseFont,
      fontSize: "11px",
      lineHeight: "inherit",
      color: editorPalette.inkMuted,
    },
    "& .cm-lsp-signature-documentation": {
      marginTop: "6px",
      borderTop: `1px solid ${editorPalette.border}`,
      paddingTop: "6px",
      fontSize: "12px",
    },
  },
  ".cm-lsp-documentation pre": {
    fontFamily: editorFontStack,
    backgroundColor: editorPalette.paperSubtle,
    borderRadius: "8px",
    padding: "6px 8px",
    margin: "4px 0",
    whiteSpace: "pre-wrap",
    overflowX: "auto",
  },
  ".cm-lsp-documentation code": { fontFamily: editorFontStack, fontSize: "11.5px" },
  ".cm-lsp-documentation hr": {
    border: "none",
    borderTop: `1px solid ${editorPalette.border}`,
    margin: "6px 0",
  },
  ".cm-lsp-doc-cut": { color: editorPalette.inkMuted, fontStyle: "italic" },
});
