import { lazyPane } from "../shared/panes/lazyPane";

export { newIpynbNotebook } from "./jupyter/ipynb";
export type { CodeEditorPaneProps } from "./editor/CodeEditorPane";
export const CodeEditorPane = lazyPane("Loading editor", () => import("./editor/CodeEditorPane"));
