/*
 * Starts the window: error reporting first, then the page-wide helpers and the session, and the
 * React tree last. With the listeners registered before the rest, errors thrown by the later steps
 * are reported too.
 */
import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { reportError } from "../shared/boundary/PaneBoundary";
import { dragPicturesAsFiles } from "../shared/pictures/draggedPicture";
import { installTooltips } from "../shared/tooltips/tooltips";
import { guardWindow } from "../shared/unsaved";
import { App } from "./App";
import { AppErrorBoundary } from "./AppErrorBoundary";
import { installCopyAsMarkdown } from "./copy/copyAsMarkdown";
import { followOutsideRequests } from "./workspace/outsideRequests";
import { refuseStrayDrops } from "./workspace/strayDrops";
import { startSession } from "./workspace/session";

window.addEventListener("error", (event) => {
  // Browsers may leave event.error null, as for scripts from another origin, so the message stands
  // in.
  reportError("error", event.error ?? event.message, {
    source: [event.filename, event.lineno, event.colno].join(":"),
  });
});
window.addEventListener("unhandledrejection", (event) => reportError("unhandledrejection", event.reason));
installTooltips();
installCopyAsMarkdown();
dragPicturesAsFiles();
guardWindow();
refuseStrayDrops();
followOutsideRequests();
// Not awaited, so the first render does not wait for the session to finish starting.
void startSession();

const root = document.getElementById("root");
if (root) {
  createRoot(root).render(
    <StrictMode>
      <AppErrorBoundary>
        <App />
      </AppErrorBoundary>
    </StrictMode>,
  );
}
