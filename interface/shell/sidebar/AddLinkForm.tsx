/*
 * Keeps a draft of a link in local state and hands it to the quick launch store on submit, then
 * closes through the parent's callback. Cancel and Escape close without storing, and the draft
 * goes when the parent unmounts the form.
 */
import { useState } from "react";
import { Button, TextField } from "../../shared/controls";
import { addQuickLaunch } from "./useQuickLaunch";

/**
 * Both starting value and placeholder. It is two UTF-16 units long, which just fits the field's
 * `maxLength` of 2.
 */
const EMOJI = "🔗";

/** Adds a link of the user's own to the quick launch. */
export function AddLinkForm({ onClose }: { onClose(): void }) {
  const [link, setLink] = useState({ label: "", url: "", emoji: EMOJI });
  // The emoji may be empty. Name and address are compared as typed, so a single space counts as
  // filled in.
  const isComplete = link.label !== "" && link.url !== "";
  return (
    <form
      aria-label="Add to Quick Launch"
      className="flex flex-col gap-2 rounded-lg border border-hairline bg-page p-2.5"
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        // Holds the rule for any way of submitting, not just for the button, which is disabled
        // meanwhile.
        if (!isComplete) return;
        addQuickLaunch(link);
        onClose();
      }}
      onKeyDown={(event) => event.key === "Escape" && onClose()}
    >
      <h3 className="font-medium">Add to Quick Launch</h3>
      <div className="flex gap-2">
        <div className="w-11 shrink-0">
          <TextField
            label="Emoji"
            hideLabel
            maxLength={2}
            placeholder={EMOJI}
            value={link.emoji}
            className="text-center"
            onChange={(event) => setLink({ ...link, emoji: event.target.value })}
          />
        </div>
        <div className="min-w-0 flex-1">
          <TextField
            label="Name"
            hideLabel
            autoFocus
            placeholder="Name (e.g. VS Code)"
            value={link.label}
            onChange={(event) => setLink({ ...link, label: event.target.value })}
          />
        </div>
      </div>
      <TextField
        label="Address"
        hideLabel
        placeholder="URL (e.g. https://example.org)"
        value={link.url}
        onChange={(event) => setLink({ ...link, url: event.target.value })}
      />
      <div className="flex justify-end gap-2">
        <Button small onClick={onClose}>
          Cancel
        </Button>
        <Button small look="solid" type="submit" disabled={!isComplete}>
          Add
        </Button>
      </div>
    </form>
  );
}
