/** The folders of a project, relative to its own. */
export const projectFolders = {
  workspace: "ai_workspace",
  jobs: "ai_workspace/sandbox/jobs",
  papers: "literature/papers",
  latex: "latex",
  code: "code",
  notebooks: "My Notebooks",
  notebookLatex: "notebook_latex",
  markdowns: "markdowns",
  private: "private",
} as const;

/** Subfolders of "ai_workspace" by the name of what they hold. */
export const aiWorkspaceSubfolders = Object.freeze({
  sandbox: "sandbox",
  sessions: "session_artifacts",
  plots: "plots",
  reports: "reports",
  scripts: "scripts",
  exports: "exports",
  downloads: "downloads",
  debug: "debug",
} as const);

/** What every project folder gets. */
export const standardFolders: readonly string[] = Object.freeze([
  ...(["sandbox", "sessions", "plots", "reports", "scripts", "exports"] as const).map(
    (key) => `${projectFolders.workspace}/${aiWorkspaceSubfolders[key]}`,
  ),
  projectFolders.papers,
  projectFolders.latex,
  projectFolders.code,
  projectFolders.notebooks,
  projectFolders.notebookLatex,
  projectFolders.markdowns,
  projectFolders.private,
]);

/** Where a new document of each kind is made. */
export const defaultFolderForKind = Object.freeze({
  markdown: projectFolders.markdowns,
  note: projectFolders.markdowns,
  latex: projectFolders.latex,
  code: projectFolders.code,
  jupyter: projectFolders.code,
} as const);
