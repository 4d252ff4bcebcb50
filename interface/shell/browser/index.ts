/*
 * Gives out the address helpers directly and the browser pane through a dynamic import.
 */
import { lazyPane } from "../../shared/panes/lazyPane";

export { START_PAGE, titleForUrl } from "./addresses";

export const BrowserTabPane = lazyPane("Loading browser", () => import("./BrowserTabPane"));
