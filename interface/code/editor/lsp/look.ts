import { EditorView } from "@codemirror/view";
import { editorFontStack, editorPalette, editorProseFont } from "../../../shared/editor";

/** How documentation from a language server looks in an editor's tooltips. */
export const documentationLook = EditorView.theme({
  ".cm-lsp-hover-tooltip, .cm-lsp-signature-tooltip": {
    maxWidth: "36rem",
    maxHeight: "22rem",
    overflow: "auto",
    padding: "6px 4px",
    fontFamily: editorProseFont,
    fontSize: "12px",
    lineHeight: "1.5",
    color: editorPalette.ink,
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
