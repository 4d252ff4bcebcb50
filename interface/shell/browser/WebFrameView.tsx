import { Globe } from "lucide-react";
import type { ReactNode } from "react";
import { EmptyState } from "../../shared/status";
import type { WebFrame } from "./useWebFrame";

/** Pages of the project get an origin apart: their scripts reach neither the bridge nor its storage. */
const FILE_RIGHTS = "allow-scripts allow-forms allow-modals allow-popups";
/** A site keeps its own origin and so its own storage; it may not take over the window. */
const SITE_RIGHTS = `${FILE_RIGHTS} allow-same-origin allow-downloads allow-popups-to-escape-sandbox allow-pointer-lock`;

function rightsOf(source: string, isFile: boolean): string {
  const isOwn = new URL(source, location.href).origin === location.origin;
  return isFile || isOwn ? FILE_RIGHTS : SITE_RIGHTS;
}

/** The page itself, or why it is not shown and what can be done instead. */
export function WebFrameView({
  frame,
  title,
  problemActions,
}: {
  frame: WebFrame;
  title: string;
  problemActions: ReactNode;
}) {
  const { shown, problem } = frame;
  if (problem) {
    return (
      <EmptyState icon={Globe} tone="problem" title={problem.title} actions={problemActions}>
        {problem.reason}
      </EmptyState>
    );
  }
  if (!shown) return null;
  return (
    <iframe
      key={shown.load}
      src={shown.source}
      title={title}
      sandbox={rightsOf(shown.source, shown.isFile)}
      allow="fullscreen"
      onLoad={() => frame.onLoaded(shown.load)}
      className="size-full border-0 bg-white"
    />
  );
}
