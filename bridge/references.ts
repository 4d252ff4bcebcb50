/*
 * Describes, as types alone, the calls that list, edit, import and export references, each giving
 * a promise of an `Outcome` around its payload, so nothing here checks a request at run time.
 */
import type { Outcome } from "./outcome";

export interface ReferenceRow {
  id: string;
  title: string;
  authors: string[];
  year: string;
  citationKey: string;
  journal?: string;
  publisher?: string;
  doi?: string;
  arxivId?: string;
  url?: string;
  itemType: string;
  inProject: boolean;
  projectName?: string;
  hasPdf: boolean;
  filePath?: string;
  volume?: string;
  issue?: string;
  pages?: string;
}

type ReferenceFormat = "bibtex" | "ris";

export interface ReferencesBridge {
  list(request: {
    /**
     * Null is accepted with either scope, since the type does not tie the two fields together.
     */
    projectId: string | null;
    scope: "project" | "all";
  }): Promise<Outcome<{ rows: ReferenceRow[] }>>;
  getEntry(
    request: ({ paperId: string } | { filePath: string }) & { format: "bibtex" },
  ): Promise<Outcome<{ entry: string; citationKey: string }>>;
  updateFields(paperId: string, fields: Record<string, string>): Promise<Outcome<{ entry: string }>>;
  import(request: {
    projectId: string;
    filePath: string;
  }): Promise<Outcome<{ imported: number; duplicates: number; failed: number }>>;
  /**
   * The union asks for at least one of three selections: ids, file paths or a whole project. RIS
   * is possible here, while `getEntry` takes BibTeX alone.
   */
  exportToFile(
    request: ({ ids: string[] } | { filePaths: string[] } | { projectId: string }) & {
      outputPath: string;
      format: ReferenceFormat;
    },
  ): Promise<Outcome<{ entries: number }>>;
  syncBib(projectId: string): Promise<Outcome<{ entries: number; relPath: string }>>;
  addToDocument(request: {
    projectId: string;
    texPath: string;
    bibName: string;
    ids: string[];
  }): Promise<Outcome<{ keys: string[]; added: number; already: number; missing: number; bibPath: string }>>;
}
