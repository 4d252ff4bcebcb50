import { lazy } from "react";

export { START_PAGE, titleForUrl } from "./addresses";

export const BrowserTabPane = lazy(() => import("./BrowserTabPane"));
