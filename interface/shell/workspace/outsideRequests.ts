/*
 * Turns requests from panes and from the host into open tabs. Panes send a window event, the host
 * calls back over the bridge, and plain files from either go through `openFile`, which picks the
 * kind of tab. Call it once per page: each call adds another window listener, and none is taken
 * off.
 */
import { baseName, extensionOf } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";
import { titleForUrl } from "../browser";
import { tabs } from "../tabs/useTabs";
import { openFile } from "./openThings";

/** What panes ask for with the window event "workspace:open-file". */
interface OpenFileRequest {
  path: string;
  title?: string;
  page?: number;
}

/** Opens what panes and the host ask for, from now on. */
export function followOutsideRequests(): void {
  window.addEventListener("workspace:open-file", (event) => {
    const request = (event as CustomEvent<OpenFileRequest | undefined>).detail;
    if (!request?.path) return;
    // `||` lets an empty title fall back to the file's name as well.
    openFile({ name: request.title || baseName(request.path), path: request.path }, request.page);
  });

  const host = bridge();
  host.onAppOpenFile?.(({ filePath }) => {
    openFile({ name: baseName(filePath), path: filePath });
    // A tab that is already open is merely activated by `openFile`, so .tex files are announced by
    // an event too.
    if (extensionOf(filePath) === "tex") {
      const detail = { path: filePath, recompile: false };
      window.dispatchEvent(new CustomEvent("latex:external-write", { detail }));
    }
  });
  host.onDeepResearchOpenTab?.(({ url, filePath, type, tabId, title }) => {
    const target = url || filePath;
    if (!target) return;
    if (type === "browser") {
      tabs.open({ id: tabId || target, title: title || titleForUrl(target), type, url: target });
    } else tabs.open({ id: target, title: title || "📝 Document", type: "note", url: target });
  });
  host.onScratchpadOpen?.(({ filePath, title }) => {
    // The fixed id keeps this to one scratchpad tab.
    tabs.open({
      id: "scientific-scratchpad",
      title: title || "Scientific Scratchpad",
      type: "scratchpad",
      url: filePath,
    });
  });
}
