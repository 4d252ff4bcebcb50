import { NotebookText } from "lucide-react";
import type { ReactNode } from "react";
import { Button } from "../../shared/controls";

/** Around the editor that shows a notebook's file as text: the way back to its cells. */
export function NotebookAsText({
  onOpenNotebook,
  children,
}: {
  onOpenNotebook(): void;
  children: ReactNode;
}) {
  return (
    <div className="flex h-full min-h-0 flex-col">
      <div className="flex items-center gap-2 border-b border-hairline bg-desk py-1 pr-2 pl-4 text-secondary">
        <p className="min-w-0 flex-1">This is the notebook's file as text.</p>
        <Button small icon={NotebookText} onClick={onOpenNotebook}>
          Open as notebook
        </Button>
      </div>
      <div className="min-h-0 flex-1">{children}</div>
    </div>
  );
}
