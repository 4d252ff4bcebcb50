import { FileText } from "lucide-react";
import { bridge } from "../../shared/bridge/bridge";
import { Button } from "../../shared/controls";
import { EmptyState } from "../../shared/status";
import { CopyPdfTabButton } from "./CopyPdfTabButton";
import { PaneHeader } from "./PaneHeader";

export interface PdfPaneProps {
  filePath: string;
  title: string;
  page?: number;
  projectDir?: string | null;
}

/** A PDF of the project. */
export default function PdfPane({ filePath, title }: PdfPaneProps) {
  return (
    <section aria-label={title} className="flex h-full min-h-0 flex-col bg-page">
      <PaneHeader icon={FileText} accent="text-rose-500" title={title}>
        <CopyPdfTabButton filePath={filePath} />
      </PaneHeader>
      <EmptyState
        icon={FileText}
        title={title}
        actions={<Button onClick={() => void bridge().openFile?.(filePath)}>Open in its application</Button>}
      />
    </section>
  );
}
