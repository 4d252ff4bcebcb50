import type { Outcome, Remover } from "./outcome";

export interface LibraryHit {
  /** A path, not the id of a library record. */
  paper_id: string;
  file_path: string;
  display_source: string;
  source: string;
  is_reference?: boolean;
  /** The passage as it stands in the document. */
  text: string;
  page?: number;
  line_start?: number;
  line_end?: number;
  section_name?: string;
  duplicates?: { paper_id: string; display_source: string }[];
  relevance_score: number;
  chunk_id: string;
  from_paper?: string;
}

export interface PaperResult {
  id: string;
  title: string;
  authors?: string[];
  year?: number | string;
  venue?: string;
  citationCount?: number;
  abstract?: string;
  doi?: string;
  arxivId?: string;
  pdfUrl?: string;
  pdfVia?: string;
  oaVersion?: string;
  webUrl?: string;
  sources: string[];
  _exactMatch?: boolean;
}

export interface ProjectPaper {
  id: string;
  title: string;
  file_path?: string;
  authors?: string[] | string;
  year?: number | string;
  is_ingested?: boolean;
  citation_key?: string;
  doi?: string;
  journal?: string;
}

export interface IngestionProgress {
  percent: number;
  message: string;
  step: string;
}

export interface PapersBridge {
  searchKnowledgeBase(request: {
    query: string;
    projectId: string;
    limit: number;
    offset?: number;
    include_references?: boolean;
  }): Promise<Outcome<{ results: LibraryHit[]; has_more: boolean; next_offset?: number; total: number }>>;
  searchPapers(
    query: string,
    options?: {
      limit?: number;
      offset?: number;
      sources?: string[];
      sort?: "relevance" | "citations" | "date";
      yearFrom?: number;
      yearTo?: number;
      openAccessOnly?: boolean;
    },
  ): Promise<{
    results: PaperResult[];
    sources?: { source: string; label: string; ok: boolean; count: number; message?: string }[];
    notice?: string;
    error?: string;
  }>;
  downloadPaper(
    url: string,
    folder: string,
    fileName: string,
    paper?: unknown,
  ): Promise<{ path?: string; error?: string }>;
  ingestPaper(
    path: string,
    projectId: string,
    modelPin: string,
    effort: string,
    phases?: string[],
    options?: { force?: boolean },
  ): Promise<Outcome>;
  onIngestionProgress(callback: (progress: IngestionProgress) => void): Remover;
  getProjectPapers(projectId: string): Promise<ProjectPaper[]>;
  paperFocusCost(
    paperId: string,
  ): Promise<Outcome<{ fits: boolean; pages: number; tokens: number; tokensSource: string; reason: string }>>;
  generateReport(
    projectDir: string,
    title: string,
    content: string,
  ): Promise<Outcome<{ path: string; file_name: string }>>;
  insertFramework(framework: Record<string, unknown>): Promise<{ error?: string }>;
  researchGetMemoryContext(request: { projectId: string }): Promise<{ paperCount: number }>;
  researchRepairProjectDb(request: { projectId: string; projectDir: string }): Promise<void>;
  researchDeleteSessionInsights(request: { projectId: string; sessionId: string }): Promise<void>;
  getPaperMetadata(pdfPath: string): Promise<Record<string, unknown> | null>;
  getPaperEquations(
    paperId: string,
  ): Promise<
    { id: string; latex: string; equation_number?: string; page_number?: number; physical_meaning?: string }[]
  >;
  getPaperCitations(paperId?: string): Promise<{ id: string; cited_title: string; cited_doi?: string }[]>;
  getSimilarPapers(pdfPath: string): Promise<Record<string, unknown>[]>;
  setPaperStatus(pdfPath: string, status: string): Promise<boolean>;
  savePaperNotes(pdfPath: string, text: string): Promise<boolean>;
  generatePaperCompanion(pdfPath: string, modelPin: string, effort: string): Promise<Outcome>;
  exportSummaryMd(pdfPath: string): Promise<{ path?: string; error?: string }>;
  exportCompanionMd(pdfPath: string): Promise<{ path?: string; error?: string }>;
}
