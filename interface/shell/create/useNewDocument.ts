import { create } from "zustand";
import { bridge } from "../../shared/bridge/bridge";
import type { DocumentKind } from "../picker/documentKinds";
import type { NewFileKind } from "./newDocuments";

export type CreatableKind = NewFileKind | "notebook";

/** The kind of document whose title is being asked for. */
export const useNewDocument = create<{ kind: CreatableKind | null }>(() => ({ kind: null }));

function begin(kind: CreatableKind): () => void {
  return () => useNewDocument.setState({ kind });
}

/** Each asks for a title, then makes the document. Absent are the kinds that the host cannot make. */
export function createHandlers(): Partial<Record<DocumentKind, () => void>> {
  return {
    markdown: begin("markdown"),
    latex: begin("latex"),
    code: begin("code"),
    jupyter: begin("jupyter"),
    ...(bridge().notebookCreate ? { notebook: begin("notebook") } : {}),
  };
}
