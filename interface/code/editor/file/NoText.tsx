/*
 * Explains why a file cannot be edited, with a way to open it elsewhere if it exists.
 */
import { FileQuestion } from "lucide-react";
import { bridge } from "../../../shared/bridge/bridge";
import { Button } from "../../../shared/controls";
import { EmptyState } from "../../../shared/status";

/** Stands in the editor's place when its file has no text to edit. */
export function NoText({ path, name, isMissing }: { path: string; name: string; isMissing: boolean }) {
  // There is no file to open, so no button is offered. CodeFile.refresh picks up the content once
  // the path can be read again, and the pane then shows the editor.
  if (isMissing) {
    return (
      <EmptyState icon={FileQuestion} title={`"${name}" is not there`}>
        It was moved, renamed or deleted. It opens here as soon as it is back.
      </EmptyState>
    );
  }
  return (
    <EmptyState
      icon={FileQuestion}
      title={`"${name}" is not a text file`}
      actions={<Button onClick={() => void bridge().openFile?.(path)}>Open in its own program</Button>}
    >
      It holds something other than UTF-8 text, or more of it than an editor can take, so it cannot be edited
      here and nothing will be written to it.
    </EmptyState>
  );
}
