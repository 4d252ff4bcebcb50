import type { AnyFamily } from "./server/dispatch";
import { agentFamily } from "./agent/agent";
import { appDataFamily } from "./appData/appData";
import { assistantFamily } from "./assistant/assistant";
import { filesFamily } from "./files/files";
import { lspFamily } from "./lsp/lsp";
import { notebooksFamily } from "./notebooks/notebooks";
import { pdfFamily } from "./pdf/pdf";
import { pythonFamily } from "./python/python";
import { projectsFamily } from "./projects/projects";
import { reportsFamily } from "./reports/reports";
import { systemFamily, updatesFamily } from "./system/system";
import { terminalFamily } from "./terminal/terminal";

/** Everything that this host serves. */
export const families: AnyFamily[] = [
  filesFamily,
  appDataFamily,
  projectsFamily,
  notebooksFamily,
  pythonFamily,
  lspFamily,
  terminalFamily,
  pdfFamily,
  reportsFamily,
  assistantFamily,
  agentFamily,
  systemFamily,
  updatesFamily,
];
