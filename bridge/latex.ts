import type { CompileProblem } from "./notebooks";
import type { Outcome } from "./outcome";

export interface CompileResult {
  success: boolean;
  error?: string;
  stdout?: string;
  stderr?: string;
  errors?: unknown[];
  problems?: CompileProblem[];
  /** Beside the source, under its name. */
  pdfPath?: string;
  /** A PDF came out in spite of errors. */
  pdfWithErrors?: boolean;
  /** The earlier PDF was left alone. */
  stalePdf?: boolean;
  notice?: string;
  bibliography?: { error?: string; tool?: string; missingKeys?: string[] };
}

/** In points from the page's top-left corner. */
export interface PdfRect {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

export interface LatexBridge {
  compileLatex(texPath: string): Promise<CompileResult>;
  /** Lines and pages count from 1. */
  latexSyncToPdf(request: {
    pdfPath: string;
    texPath: string;
    line: number;
  }): Promise<Outcome<{ page: number; rects: PdfRect[] }>>;
  latexSyncFromPdf(request: {
    pdfPath: string;
    page: number;
    x: number;
    y: number;
  }): Promise<Outcome<{ file: string; line: number }>>;
}
