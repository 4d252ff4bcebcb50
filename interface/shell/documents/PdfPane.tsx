import { useEffect, useState } from "react";
import { PdfViewer } from "../../pdf";
import { bridge } from "../../shared/bridge/bridge";
import { isWorkingFile, onFileChanged } from "../../shared/files/fileChanges";
import { CopyPdfTabButton } from "./CopyPdfTabButton";

export interface PdfPaneProps {
  filePath: string;
  title: string;
  page?: number;
  projectDir?: string | null;
}

/** Several changes within this time are one new version. */
const CHANGES_SETTLE = 400;

/** A PDF of the project, or from the web. It is read again when it changes on the disk. */
export default function PdfPane({ filePath, title, page }: PdfPaneProps) {
  const [changedAt, setChangedAt] = useState(0);

  useEffect(() => {
    if (isWorkingFile(filePath)) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stop = onFileChanged(filePath, () => {
      clearTimeout(timer);
      timer = setTimeout(() => setChangedAt(Date.now()), CHANGES_SETTLE);
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [filePath]);

  return (
    <PdfViewer
      filePath={filePath}
      title={title}
      initialPage={page}
      reloadKey={changedAt}
      toolbarExtra={bridge().copyPdfToClipboard && <CopyPdfTabButton filePath={filePath} />}
    />
  );
}
