import { mkdir, readdir } from "node:fs/promises";
import path from "node:path";
import type { PapersBridge } from "../../bridge/papers";
import { freeFileName, safeFileName } from "../../bridge/rules/fileNames";
import { aiWorkspaceSubfolders, projectFolders } from "../../bridge/rules/projectLayout";
import type { Family } from "../family";
import { writeWhole } from "../files/writeWhole";
import { attempt } from "../sentence";
import { reportPage } from "./reportPage";

/** Reports that the assistant writes, as pages of the project. */
export const reportsFamily: Family<Pick<PapersBridge, "generateReport">> = {
  open: () => ({
    generateReport: (projectDir, title, content) =>
      attempt("The report was not written", async () => {
        const folder = path.join(projectDir, projectFolders.workspace, aiWorkspaceSubfolders.reports);
        await mkdir(folder, { recursive: true });
        const taken = new Set(await readdir(folder));
        const name = await freeFileName(`${safeFileName(title, "Report")}.html`, (candidate) =>
          taken.has(candidate),
        );
        const file = path.join(folder, name);
        await writeWhole(file, reportPage(title, content));
        return { success: true as const, path: file, file_name: name };
      }),
  }),
};
