/*
 * Turns a tab into the element that shows it, through two switches with a check for the url
 * between them. Types in the first switch are handled without a url; those in the second draw
 * nothing until the tab has one. A notebook file can change sides: the jupyter pane sets its tab's
 * type to code, and the text view sets it back to jupyter. Both go through the shared tabs store,
 * and the new type then leads to another pane here.
 */
import type { ReactNode } from "react";
import { ResearchCanvas } from "../../canvas";
import { CodeEditorPane, JupyterPane, NotebookAsText, TerminalPanel } from "../../code";
import { finishWork } from "../../shared/unsaved";
import { BrowserTabPane } from "../browser";
import { ChatTabPane } from "../chat/ChatTabPane";
import { AudioViewer, ImageViewer, NoteViewer, PdfPane, VideoViewer } from "../documents";
import type { WorkspaceTab } from "../tabs/tabs";
import { tabs } from "../tabs/useTabs";

/** What every pane may know about the project. */
export interface PaneProject {
  projectId?: string;
  projectDir: string;
}

/**
 * The pane that shows a tab, decided from the tab alone. Panes load and save their own content. Each
 * comes from its subsystem's `index.ts` and is loaded on first use.
 */
export function paneForTab(tab: WorkspaceTab, { projectId, projectDir }: PaneProject): ReactNode {
  const { id, title, type, url } = tab;
  switch (type) {
    case "note":
    case "scratchpad":
    case "markdown":
      return <NoteViewer title={title} filePath={url} type={type} />;
    case "chat":
      // Without a chatId the falsy value itself is returned, which React draws as nothing.
      return tab.chatId && <ChatTabPane tabId={id} chatId={tab.chatId} />;
    case "terminal":
      return <TerminalPanel projectId={projectId ?? ""} cwd={projectDir} />;
    // Ends the first switch without returning, so the remaining types go on to the url check.
    default:
  }
  if (!url) return null;
  switch (type) {
    case "browser":
      return <BrowserTabPane id={id} url={url} onUpdateTab={tabs.update} />;
    case "notebook":
      return <ResearchCanvas filePath={url} projectId={projectId} projectDir={projectDir} />;
    case "jupyter":
      return (
        <JupyterPane
          filePath={url}
          title={title}
          projectId={projectId}
          onOpenAsText={() => tabs.update(id, { type: "code" })}
        />
      );
    case "code":
    case "latex": {
      const editor = (
        <CodeEditorPane
          filePath={url}
          title={title}
          initialCode={tab.content}
          projectId={projectId}
          projectDir={projectDir}
        />
      );
      // A code tab for "fit.ipynb" gets the frame that leads back to the notebook; "main.tex" gets
      // the bare editor.
      if (!url.endsWith(".ipynb")) return editor;
      return <NotebookAsText onOpenNotebook={() => void showNotebook(id)}>{editor}</NotebookAsText>;
    }
    case "pdf":
      return <PdfPane filePath={url} title={title} page={tab.page} projectDir={projectDir} />;
    case "image":
      return <ImageViewer filePath={url} title={title} />;
    case "video":
      return <VideoViewer url={url} title={title} />;
    case "audio":
      return <AudioViewer url={url} title={title} />;
    default:
      return null;
  }
}

/** Of a notebook that is shown as text. */
async function showNotebook(id: string): Promise<void> {
  // The type may change only after finishWork has agreed, because the change replaces the text
  // editor with another pane. Otherwise the tab stays as text.
  if (await finishWork(id)) tabs.update(id, { type: "jupyter" });
}
