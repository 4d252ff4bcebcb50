/*
 * Turns a title and content into an HTML page in the reports subfolder of the project's workspace,
 * and resolves to a failure answer with a readable sentence when the writing fails, instead of
 * rejecting.
 */
import path from "node:path";
import type { PapersBridge } from "../../bridge/papers";
import { safeFileName } from "../../bridge/rules/fileNames";
import { aiWorkspaceSubfolders, projectFolders } from "../../bridge/rules/projectLayout";
import type { Family } from "../family";
import { writeNewFile } from "../files/newFile";
import { writeWhole } from "../files/writeWhole";
import { attempt } from "../sentence";
import { reportPage } from "./reportPage";

/** Reports that the assistant writes, as pages of the project. */
export const reportsFamily: Family<Pick<PapersBridge, "generateReport">> = {
  open: () => ({
    generateReport: (projectDir, title, content) =>
      attempt("The report was not written", () => {
        const folder = path.join(projectDir, projectFolders.workspace, aiWorkspaceSubfolders.reports);
        // Path and name in the answer come from the file passed in, not from the title, so they
        // match what was written.
        const write = async (file: string) => {
          await writeWhole(file, reportPage(title, content));
          return { success: true as const, path: file, file_name: path.basename(file) };
        };
        return writeNewFile(folder, `${safeFileName(title, "Report")}.html`, write, projectDir);
      }),
  }),
};
