/*
 * Tells how saving stands, from the canvas state: a retry button after a failure, otherwise a
 * quiet note of the last save.
 */
import { CloudAlert } from "lucide-react";
import { Button } from "../../shared/controls";
import { useCanvas, useCanvasState } from "../state/canvas";

/**
 * Keeps the user's locale but counts hours from 00 to 23.
 */
const TIME = new Intl.DateTimeFormat(undefined, { hour: "2-digit", minute: "2-digit", hourCycle: "h23" });

export function SaveState() {
  const { saving } = useCanvas();
  const isSaving = useCanvasState((state) => state.isSaving);
  const savedAt = useCanvasState((state) => state.savedAt);
  const problem = useCanvasState((state) => state.problem);
  // A problem outranks a running save, so during a retry the button stays in place, disabled,
  // until the problem is cleared.
  if (problem !== "") {
    return (
      <Button
        small
        look="quiet"
        icon={CloudAlert}
        disabled={isSaving}
        data-tip={`${problem} — click to try saving again`}
        onClick={() => void saving.save().catch(() => undefined)}
        className="text-red-700!"
      >
        Save failed — retry
      </Button>
    );
  }
  // Null means no save time is known yet.
  const text = savedAt === null ? "Autosaving" : `Saved ${TIME.format(savedAt)}`;
  return (
    <span
      data-tip={savedAt === null ? "Changes are saved automatically" : "Saved automatically as you work"}
      className="min-w-20 shrink-0 text-right text-secondary text-faint tabular-nums @max-[62rem]:hidden"
    >
      {isSaving ? "Saving…" : text}
    </span>
  );
}
