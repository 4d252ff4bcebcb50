import type { Text } from "@codemirror/state";
import { EditorView } from "@codemirror/view";
import { createStore } from "zustand/vanilla";
import { baseName } from "../../../../bridge/rules/paths";
import { bridge, messageOf } from "../../../shared/bridge/bridge";
import { chooseAction } from "../../../shared/dialogs";
import { contentOf, documentOf, formOf, replaceText, type TextForm } from "../../../shared/editor";
import type { SaveState } from "../../../shared/unsaved";

const SAVED_SHOWN_FOR = 1600;

interface CodeFileState {
  /** "unreadable" for what holds something other than text. Neither it nor a missing file is written. */
  phase: "loading" | "ready" | "unreadable" | "missing";
  /** The text that a new editor starts with, as the disk has it. */
  start: string;
  /** What the disk has, in the editor's form. */
  saved: Text;
  saving: SaveState;
  error: string;
}

/** The file behind an editor: what the disk has, what the user made of it, and the way between them. */
export class CodeFile {
  readonly store;
  /** The text as it stands in the editor. */
  private text: Text;
  /** Belongs to the editor's extensions: keeps the text up to date. */
  readonly listener = EditorView.updateListener.of(({ docChanged, state }) => {
    if (docChanged) this.text = state.doc;
  });
  private view: EditorView | null = null;
  private path: string | undefined;
  private form: TextForm;
  private onDisk: string | null = null;
  private writing: Promise<boolean> = Promise.resolve(true);
  private timer: ReturnType<typeof setTimeout> | undefined;

  /** Without a path it is a text that only lives in the editor. */
  constructor(path: string | undefined, initialText: string) {
    this.path = path;
    this.text = documentOf(initialText);
    this.form = formOf(initialText);
    this.store = createStore<CodeFileState>(() => ({
      phase: path ? "loading" : "ready",
      start: initialText,
      saved: this.text,
      saving: "idle",
      error: "",
    }));
  }

  get isDirty(): boolean {
    return !this.text.eq(this.store.getState().saved);
  }

  /** Reads the file at a path. A file that was only moved keeps what the user has not saved yet. */
  async open(path: string): Promise<void> {
    const isMove = this.path !== path;
    this.path = path;
    const content = (await bridge().readFile?.(path)) ?? null;
    if (this.path !== path || (isMove && this.isDirty && content === this.onDisk)) return;
    await this.take(path, content);
  }

  /** Takes over what another program has written, unless the user has changed the text meanwhile. */
  async refresh(): Promise<void> {
    const { path } = this;
    if (!path || this.store.getState().saving === "saving") return;
    const content = (await bridge().readFile?.(path)) ?? null;
    if (this.path !== path || this.isDirty || content === this.onDisk) return;
    // A file that is being replaced may be gone for a moment; its text stays until there is another.
    if (content !== null || this.store.getState().phase !== "ready") await this.take(path, content);
  }

  private async take(path: string, content: string | null): Promise<void> {
    this.onDisk = content;
    if (content === null) {
      const isThere = await bridge().fileExists?.(path);
      if (this.path === path) this.store.setState({ phase: isThere ? "unreadable" : "missing" });
      return;
    }
    this.text = documentOf(content);
    this.form = formOf(content);
    this.store.setState({ phase: "ready", saved: this.text, error: "" });
    if (!this.view) return this.store.setState({ start: content });
    replaceText(this.view, content);
    this.attach(this.view);
  }

  /** Tells which editor shows the text, and that it has gone with null. */
  attach(view: EditorView | null): void {
    this.view = view;
    if (!view || this.isDirty || !this.text.eq(view.state.doc)) return;
    // The same text as the editor holds it is the quickest to compare with.
    this.text = view.state.doc;
    this.store.setState({ saved: this.text });
  }

  /** Writes the text as it is now, after a write that is under way. Answers whether the disk has it. */
  save(): Promise<boolean> {
    this.writing = this.writing.then(() => this.write());
    return this.writing;
  }

  /** Saves when there is something to save. */
  keep(): Promise<boolean> {
    return this.isDirty ? this.save() : this.writing;
  }

  private async write(): Promise<boolean> {
    const { path, text } = this;
    if (!path || this.store.getState().phase !== "ready") return false;
    clearTimeout(this.timer);
    this.store.setState({ saving: "saving", error: "" });
    const content = contentOf(text, this.form);
    let error: string | null;
    try {
      error = await this.writeContent(path, content);
    } catch (failure) {
      error = messageOf(failure) || "Could not write the file.";
    }
    if (error !== null) {
      this.store.setState({ saving: error ? "error" : "idle", error });
      return false;
    }
    this.onDisk = content;
    this.store.setState({ saving: "saved", saved: text });
    this.timer = setTimeout(() => this.store.setState({ saving: "idle" }), SAVED_SHOWN_FOR);
    return true;
  }

  /** Null when the file now holds the text, else why not; empty when the user decided against it. */
  private async writeContent(path: string, content: string): Promise<string | null> {
    const { readFile, writeFile, fileExists } = bridge();
    const found = (await readFile?.(path)) ?? null;
    if (found === content) return null;
    if (found === null && (await fileExists?.(path))) {
      return "The file now holds something other than text, so nothing was written over it.";
    }
    if (found !== null && found !== this.onDisk) {
      const question = `Another program has changed "${baseName(path)}" since it was opened here. Save your text over it, or load the file's? Ctrl+Z then brings yours back.`;
      const choice = await chooseAction(question, ["Load the file's", "Save over it"], { danger: true });
      if (choice === "Load the file's") await this.take(path, found);
      if (choice !== "Save over it") return "";
    }
    const answer = await writeFile?.(path, content);
    return answer?.success ? null : answer?.error || "Could not write the file.";
  }

  close(): void {
    clearTimeout(this.timer);
  }
}
