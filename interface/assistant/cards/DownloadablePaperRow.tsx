/*
 * Lists one found paper with a button to open it and one to save its PDF into the project's papers
 * folder. Saving moves a local state from idle through downloading to saved or error, and that
 * state decides what stands at the end of the row.
 */
import { Download } from "lucide-react";
import { useState } from "react";
import type { PaperResult } from "../../../bridge/papers";
import { joinPath } from "../../../bridge/rules/paths";
import { projectFolders } from "../../../bridge/rules/projectLayout";
import { bridge } from "../../shared/bridge/bridge";
import { Button } from "../../shared/controls";
import { Spinner } from "../../shared/status";

/**
 * Short labels for the line under the title; a source that is missing here is shown by its own
 * key.
 */
const SOURCES: Record<string, string> = { arxiv: "arXiv", semanticScholar: "S2", openAlex: "OA" };
const LONGEST_NAME = 60;

/** A paper that was found beside an answer. */
export function DownloadablePaperRow({
  paper,
  projectDir,
  onOpenUrl,
}: {
  paper: PaperResult;
  projectDir: string;
  onOpenUrl(url: string): void;
}) {
  // The Save button exists only while idle, so this row offers no second download once one has
  // begun, nor after a failure.
  const [state, setState] = useState<"idle" | "downloading" | "saved" | "error">("idle");
  const { title, year, sources, pdfUrl, webUrl } = paper;

  async function save(): Promise<void> {
    const download = bridge().downloadPaper;
    // Without a PDF address or a bridge that can download, the state stays idle.
    if (!pdfUrl || !download) return;
    setState("downloading");
    const folder = projectDir ? joinPath(projectDir, projectFolders.papers) : "";
    // Keeps letters, digits and spaces: "BERT: Pre-training" becomes "BERT Pretraining". The trim
    // comes last because the cut at 60 characters can leave a space at the end.
    const name = title
      .replace(/[^A-Za-z0-9 ]/g, "")
      .slice(0, LONGEST_NAME)
      .trim();
    try {
      const answer = await download(pdfUrl, folder, `${name}.pdf`, paper);
      // A download can fail in two ways, by an `error` in the answer or by throwing; both end in
      // the same state.
      setState(answer.error ? "error" : "saved");
    } catch {
      setState("error");
    }
  }

  return (
    <li className="flex items-center gap-2 py-1.5">
      <div className="min-w-0 flex-1">
        <p className="truncate" title={title}>
          {title}
        </p>
        <p className="text-secondary text-faint">
          {[year, ...(sources ?? []).map((source) => SOURCES[source] ?? source)].filter(Boolean).join(" · ")}
        </p>
      </div>
      <Button small title="Open PDF" onClick={() => onOpenUrl(pdfUrl || webUrl || "")}>
        Open
      </Button>
      {state === "idle" && (
        <Button
          small
          icon={Download}
          title={`Download to ${projectFolders.papers}`}
          onClick={() => void save()}
        >
          Save
        </Button>
      )}
      {state === "downloading" && <Spinner />}
      {state === "saved" && <span className="text-secondary text-emerald-700">Saved ✓</span>}
      {state === "error" && <span className="text-secondary text-red-700">Failed</span>}
    </li>
  );
}
