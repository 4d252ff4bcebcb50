/*
 * Gives out the notebook helpers directly, but the three panes through lazyPane with dynamic
 * imports, so importing this module does not itself load theirs. The type exports vanish when
 * compiled and load nothing.
 */
import { lazyPane } from "../shared/panes/lazyPane";

export { NotebookAsText } from "./jupyter/NotebookAsText";
export { newIpynbNotebook } from "./jupyter/writeIpynb";
export type { CodeEditorPaneProps } from "./editor/useCodePane";
export const CodeEditorPane = lazyPane("Loading editor", () => import("./editor/CodeEditorPane"));
export type { TerminalCommand } from "./terminal/useTerminal";

/** A shell in the project folder. */
export const TerminalPanel = lazyPane("Loading terminal", () => import("./terminal/TerminalPanel"));
export const JupyterPane = lazyPane("Loading notebook", () => import("./jupyter/JupyterPane"));
