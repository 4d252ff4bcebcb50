import { useEffect, useState } from "react";
import { PdfViewer } from "../../pdf";
import { bridge } from "../../shared/bridge/bridge";
import { isIgnoredChange } from "../explorer/rows";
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
    let timer: ReturnType<typeof setTimeout> | undefined;
    const own = filePath.replaceAll("\\", "/");
    const remove = bridge().onFsChanged?.((_event, { filename }) => {
      if (!filename || isIgnoredChange(filename)) return;
      if (!own.endsWith(`/${filename.replaceAll("\\", "/")}`)) return;
      clearTimeout(timer);
      timer = setTimeout(() => setChangedAt(Date.now()), CHANGES_SETTLE);
    });
    return () => {
      clearTimeout(timer);
      remove?.();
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
