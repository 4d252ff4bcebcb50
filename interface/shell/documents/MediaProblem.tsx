/*
 * Says that a file cannot be played and, where the host can open files, offers to hand it to
 * another application.
 */
import { FileQuestion } from "lucide-react";
import { bridge } from "../../shared/bridge/bridge";
import { Button } from "../../shared/controls";
import { notice } from "../../shared/notices";
import { EmptyState } from "../../shared/status";

/** Stands in a player's place when the window cannot play the file. */
export function MediaProblem({ title, path }: { title: string; path: string }) {
  // Undefined on a host without this ability, and then the button is left out.
  const openFile = bridge().openFile;
  async function open(): Promise<void> {
    const answer = await openFile?.(path);
    // Success needs no word; a refusal is passed on as a notice.
    if (answer && !answer.success) notice(answer.error);
  }
  return (
    <EmptyState
      tone="problem"
      icon={FileQuestion}
      title={`${title} cannot be played here`}
      actions={openFile && <Button onClick={() => void open()}>Open in its application</Button>}
    >
      It is not there any more, or it is of a kind that this window has no player for.
    </EmptyState>
  );
}
