/*
 * Edits a name in a small form: Enter or the check button submits it, Escape or the cross gives
 * up, and the caller decides what either means.
 */
import { Check, X } from "lucide-react";
import { useState } from "react";
import { IconButton, TextField } from "../../shared/controls";

/** Takes the place of a project's name while it is edited. Saves the text trimmed. */
export function ProjectRename({
  name,
  onSave,
  onCancel,
}: {
  name: string;
  onSave(name: string): void;
  onCancel(): void;
}) {
  // Takes the name only at mounting; a later change of the prop does not overwrite what is being
  // typed.
  const [typed, setTyped] = useState(name);
  return (
    <form
      className="flex min-w-0 flex-1 items-center gap-1"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the page anew.
        event.preventDefault();
        // The text may be empty here, so the caller has to deal with that.
        onSave(typed.trim());
      }}
      onKeyDown={(event) => event.key === "Escape" && onCancel()}
    >
      <div className="min-w-0 flex-1">
        <TextField
          label="Project name"
          hideLabel
          autoFocus
          value={typed}
          onFocus={(event) => event.target.select()}
          onChange={(event) => setTyped(event.target.value)}
        />
      </div>
      <IconButton icon={Check} label="Save name" type="submit" />
      <IconButton icon={X} label="Cancel" onClick={onCancel} />
    </form>
  );
}
