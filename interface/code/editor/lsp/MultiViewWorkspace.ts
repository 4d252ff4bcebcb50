/*
 * Keeps a server's copy of each document in step with the editors that show it. The first editor
 * of a document speaks for it: its pending changes are the ones sent, and edits from the server
 * are dispatched to it. When it closes, the next editor takes over through a close and a fresh
 * open. Each open and each synced change takes the next version number.
 */
import { LSPPlugin, Workspace, type WorkspaceFile } from "@codemirror/lsp-client";
import type { Text, TransactionSpec } from "@codemirror/state";
import type { EditorView } from "@codemirror/view";

/** A document as the server has it. The first of its editors is the one whose text it gets. */
class OpenFile implements WorkspaceFile {
  constructor(
    readonly uri: string,
    readonly languageId: string,
    public version: number,
    public doc: Text,
    readonly views: EditorView[],
  ) {}

  getView(main?: EditorView): EditorView | null {
    return main && this.views.includes(main) ? main : (this.views[0] ?? null);
  }
}

/** The documents that are open at a server, each in one editor or several. */
export class MultiViewWorkspace extends Workspace {
  files: OpenFile[] = [];
  /**
   * Kept apart from `files`, so that a document which is closed and opened again goes on from its
   * last version instead of starting at 0.
   */
  private readonly versions = new Map<string, number>();
  /** Brings a file in front of the user; set by the connection. */
  onDisplay: (uri: string) => void = () => undefined;

  private nextVersion(uri: string): number {
    const version = (this.versions.get(uri) ?? -1) + 1;
    this.versions.set(uri, version);
    return version;
  }

  override getFile(uri: string): OpenFile | null {
    return this.files.find((file) => file.uri === uri) ?? null;
  }

  syncFiles() {
    return this.files.flatMap((file) => {
      const [view] = file.views;
      const plugin = view && LSPPlugin.get(view);
      if (!plugin || plugin.unsyncedChanges.empty) return [];
      // Built before the steps below, because it needs the old `file.doc` as well as the changes
      // that `clear` drops.
      const update = { file, prevDoc: file.doc, changes: plugin.unsyncedChanges };
      file.doc = view.state.doc;
      file.version = this.nextVersion(file.uri);
      plugin.clear();
      return [update];
    });
  }

  openFile(uri: string, languageId: string, view: EditorView): void {
    const known = this.getFile(uri);
    if (known) {
      known.views.push(view);
      return;
    }
    const file = new OpenFile(uri, languageId, this.nextVersion(uri), view.state.doc, [view]);
    this.files.push(file);
    this.client.didOpen(file);
  }

  closeFile(uri: string, view: EditorView): void {
    const file = this.getFile(uri);
    const place = file?.views.indexOf(view) ?? -1;
    if (!file || place === -1) return;
    file.views.splice(place, 1);
    // An editor further down the list was not the one that spoke for the document, so the server
    // need not hear that it went.
    if (place > 0) return;
    this.client.didClose(uri);
    const [next] = file.views;
    if (!next) {
      this.files = this.files.filter((other) => other !== file);
      return;
    }
    file.doc = next.state.doc;
    file.version = this.nextVersion(uri);
    // The open that follows carries the whole text of this editor. Changes still pending in it are
    // part of that text and would otherwise be sent a second time.
    LSPPlugin.get(next)?.clear();
    this.client.didOpen(file);
  }

  override updateFile(uri: string, update: TransactionSpec): void {
    this.getFile(uri)?.views[0]?.dispatch({ ...update, userEvent: "input.lsp" });
  }

  override displayFile(uri: string): Promise<EditorView | null> {
    this.onDisplay(uri);
    return Promise.resolve(null);
  }
}
