/*
 * Shows a report as a card that offers to generate it while pending and to open it after success.
 * The status picks the content of the body and, through `Badge`, the mark in the header. Both
 * actions are left to the caller, and the card changes only when it is given a new `status`.
 */
import { CircleAlert, CircleCheck, FileChartColumn, Sparkles } from "lucide-react";
import { Button } from "../../shared/controls";
import { Spinner } from "../../shared/status";
import type { ReportBlock } from "../conversation/messages";
import { Card } from "./Card";

/** A report that an answer carries, and its file. */
export function ReportBlockCard({
  title,
  status,
  onGenerate,
  onOpen,
}: Pick<ReportBlock, "title" | "status"> & { onGenerate(): void; onOpen(): void }) {
  return (
    <Card icon={FileChartColumn} title={title} aside={<Badge status={status} />}>
      {status === "pending" && (
        <Button icon={Sparkles} onClick={onGenerate}>
          Synthesize Research Dossier
        </Button>
      )}
      {status === "generating" && (
        <p role="status" className="flex items-center gap-2 text-soft">
          <Spinner size={14} /> Analyzing primary sources...
        </p>
      )}
      {status === "success" && <Button onClick={onOpen}>Access Research Report</Button>}
      {status === "error" && <p className="text-red-700">Dossier Generation Failed.</p>}
    </Card>
  );
}

function Badge({ status }: Pick<ReportBlock, "status">) {
  if (status === "error") return <CircleAlert size={16} aria-label="Failed" className="text-red-700" />;
  // Pending and generating have no mark, as the button or the spinner in the body already tells
  // the state.
  if (status !== "success") return null;
  return (
    <span className="flex items-center gap-1 text-secondary font-medium text-emerald-700">
      <CircleCheck size={14} aria-hidden /> Ready
    </span>
  );
}
