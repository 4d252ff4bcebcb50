import { StrictMode } from "react";
import { createRoot } from "react-dom/client";
import { reportError } from "../shared/boundary/PaneBoundary";
import { installTooltips } from "../shared/tooltips/tooltips";
import { App } from "./App";

window.addEventListener("error", (event) => {
  reportError("error", event.error ?? event.message, {
    source: [event.filename, event.lineno, event.colno].join(":"),
  });
});
window.addEventListener("unhandledrejection", (event) => reportError("unhandledrejection", event.reason));
installTooltips();

const root = document.getElementById("root");
if (root) {
  createRoot(root).render(
    <StrictMode>
      <App />
    </StrictMode>,
  );
}
