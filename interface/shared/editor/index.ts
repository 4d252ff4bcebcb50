export { AiAssistPopover } from "./assist/AiAssistPopover";
export { baseEditorExtensions, type BaseEditorOptions } from "./baseExtensions";
export { CodeEditor, replaceText, type CodeEditorProps } from "./CodeEditor";
export { DiffPreview, type DiffStats } from "./diff/DiffPreview";
export { applyEdit, revealLine } from "./edits";
export * from "./languages";
export { contentOf, documentOf, formOf, type TextForm } from "./textForm";
export { codeHighlightStyle, latexHighlightStyle } from "./look/highlightStyles";
export {
  editorAccents,
  editorFontStack,
  editorPalette,
  editorProseFont,
  type EditorAccent,
} from "./look/palette";
export { terminalTheme } from "./look/terminalTheme";
export { codeEditorExtensions, editorTheme, latexEditorExtensions } from "./look/theme";
export { FileSwitcher, type SwitcherFile } from "./toolbar/FileSwitcher";
export { Splitter } from "./toolbar/Splitter";
export { CopyButton, PrimaryButton, StatusChip, ToolbarButton } from "./toolbar/toolbar";
export { useCodeLanguage } from "./useCodeLanguage";
