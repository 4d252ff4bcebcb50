import { lazyPane } from "../shared/panes/lazyPane";

/** The notebook: an endless page for ink and blocks. Takes {`filePath`, `projectId`, `projectDir`}. */
export const ResearchCanvas = lazyPane("Loading canvas", () => import("./view/ResearchCanvas"));
