import type { Outcome, Remover } from "./outcome";

export interface PythonError {
  type: string;
  message: string;
  traceback: string;
  /** Without the frames of the runner itself. */
  user_traceback: string;
}

/** Keyed by MIME type. */
export type MimeBundle = Record<string, unknown>;

export interface PythonRunResult {
  success?: boolean;
  stdout?: string;
  stderr?: string;
  /** Present exactly when the run failed. */
  error?: string | PythonError;
  /** PNG figures as Base64 text. */
  plots?: string[];
  /** Relative to the folder the program ran in. */
  plots_saved?: string[];
  /** Relative to the project folder, like `animations_saved`. */
  html_plots_saved?: string[];
  animations_saved?: string[];
  /** In milliseconds. */
  executionTime?: number;
  session_note?: string;
  /** The system's Python ran because the project has no environment yet. */
  usingFallback?: boolean;
  displays?: MimeBundle[];
  /** The value of the last expression. */
  display?: MimeBundle;
}

export interface PythonRunOptions {
  /**
   * "fresh" empties the session, "continue" keeps the variables of the last run under the same key.
   * Without it the run stands alone.
   */
  session?: "fresh" | "continue";
  /** Also names the run for `pythonInterrupt`. */
  sessionKey: string;
  displayLast?: boolean;
}

export interface PythonEnvState {
  ready: boolean;
  installing: boolean;
  /** Retries were given up. */
  exhausted: boolean;
  missing: string[];
  error?: string;
}

export interface PythonEnvProgress {
  projectId: string;
  /** "ready", "failed" or the name of a step. */
  phase: string;
  message: string;
  failed?: string[];
  retryable?: boolean;
}

/** Rows and columns count from 1, columns in code points. */
export interface RuffPosition {
  row: number;
  column: number;
}

export interface RuffFinding {
  code: string | null;
  message: string;
  location: RuffPosition;
  end_location: RuffPosition;
  fix?: {
    applicability: string;
    message?: string;
    edits: { location: RuffPosition; end_location: RuffPosition; content: string }[];
  } | null;
}

export interface PythonBridge {
  /** Without options the run stands alone. `workDir` "" or "." means the project folder. */
  pythonExecute(
    projectId: string,
    code: string,
    workDir: string,
    source?: "human" | "ai",
    fileName?: string,
    options?: PythonRunOptions,
  ): Promise<PythonRunResult>;
  /** What a session's run prints while it goes on; of a flood only the end. Its answer has everything. */
  onPythonOutput(callback: (printed: { sessionKey?: string; text: string }) => void): Remover;
  /**
   * Stops the runs of a session, or every run of that file name that stands alone. A session that does not
   * react goes on, so that its variables are not lost; stopping it again ends it.
   */
  pythonInterrupt(
    projectId: string,
    sessionKeyOrFileName: string,
  ): Promise<Outcome<{ stopped: number; stillRunning: number }>>;
  /** Ends a session when its file is closed. */
  pythonEndSession(projectId: string, sessionKey: string): Promise<void>;
  /** Builds or repairs the project's environment in the background. */
  pythonEnsureEnv(projectId: string, projectDir: string | null, force?: boolean): Promise<void>;
  pythonEnvState(projectId: string): Promise<PythonEnvState>;
  onPythonEnvProgress(callback: (progress: PythonEnvProgress) => void): Remover;
  pythonGetStatus(
    projectId: string,
  ): Promise<{ isReady: boolean; packages: { name: string; version: string }[] }>;
  pythonInitEnv(projectId: string): Promise<boolean>;
  pythonInstallPackage(projectId: string, spec: string): Promise<Outcome>;
  pythonUninstallPackage(projectId: string, name: string): Promise<Outcome>;
  pythonGetHistory(projectId: string): Promise<unknown[]>;
  pythonRuff(request: {
    projectId: string;
    projectDir: string;
    filePath: string;
    source: string;
    mode: "check" | "format";
  }): Promise<{
    available: boolean;
    success: boolean;
    diagnostics?: RuffFinding[];
    text?: string;
    tooLarge?: boolean;
    error?: string;
  }>;
  /** Both exports reject on failure. */
  pythonExportScript(code: string, path: string): Promise<void>;
  pythonExportNotebook(code: string, lastRun: PythonRunResult | null, path: string): Promise<void>;
  pythonApplyPatch(path: string, proposal: string): Promise<Outcome>;
}
