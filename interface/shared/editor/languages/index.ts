export { cellAtOffset, hasCells, isCellMarkerLine, splitIntoCells, type CellRange } from "./cells";
export { loadCodeLanguage, type GrammarName } from "./grammars";
export {
  extensionOfPath,
  languageForExtension,
  scriptExtensions,
  type CellStyle,
  type LanguageRecord,
} from "./registry";
export { buildRunCommand, shellKindOf, type ShellKind } from "./runCommand";
