import { lazy } from "react";

/** The notebook: an endless page for ink and blocks. Takes {`filePath`, `projectId`, `projectDir`}. */
export const ResearchCanvas = lazy(() => import("./view/ResearchCanvas"));
