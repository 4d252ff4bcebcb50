import type { MouseEvent } from "react";
import { bridge } from "../../shared/bridge/bridge";
import { ScientificMarkdown } from "../../shared/text";

/** Text of a notebook, which may come from anybody. */
export function NotebookMarkdown({ content, className }: { content: string; className?: string }) {
  return (
    <div onClickCapture={markdownLinkGuard}>
      <ScientificMarkdown content={content} className={className} />
    </div>
  );
}

/** Links lead out to the web. Those to anything on this computer do nothing. */
function markdownLinkGuard(click: MouseEvent): void {
  const link = click.target instanceof Element ? click.target.closest("a[href]") : null;
  if (!link) return;
  click.preventDefault();
  click.stopPropagation();
  const address = link.getAttribute("href") ?? "";
  if (/^https?:\/\//i.test(address)) void bridge().openExternal?.(address);
}
