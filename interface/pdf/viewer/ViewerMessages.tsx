/*
 * Chooses what to show from three values: a cover while loading, nothing when there is no error, a
 * banner that can be dismissed while pages are open, and otherwise a problem message filling the
 * empty view. Loading is asked first, so it hides an error.
 */
import { CircleAlert, FileWarning, X } from "lucide-react";
import { IconButton } from "../../shared/controls";
import { EmptyState, Spinner } from "../../shared/status";

interface ViewerMessagesProps {
  isLoading: boolean;
  error: string;
  /** Whether pages are shown below. */
  isOpen: boolean;
  onDismiss(): void;
}

/** What lies over the pages, or in their place: that they are coming, or why something did not work. */
export function ViewerMessages({ isLoading, error, isOpen, onDismiss }: ViewerMessagesProps) {
  if (isLoading) {
    return (
      <div
        role="status"
        className="pdf-loading absolute inset-0 flex items-center justify-center gap-2 bg-desk text-soft"
      >
        <Spinner />
        Rendering PDF…
      </div>
    );
  }
  if (error === "") return null;
  if (isOpen) {
    return (
      <div
        role="alert"
        className="absolute inset-x-4 top-3 mx-auto flex w-fit items-center gap-2 rounded-lg border border-edge bg-page py-1 pr-1 pl-3 shadow-md"
      >
        <CircleAlert size={16} className="shrink-0 text-red-700" aria-hidden />
        {error}
        <IconButton icon={X} small label="Dismiss" onClick={onDismiss} />
      </div>
    );
  }
  // Splits at each space after a full stop and keeps the stop: "Cannot open. Try again." becomes
  // the title "Cannot open." and the text "Try again."
  const [what, ...more] = error.split(/(?<=\.) /);
  return (
    <div className="absolute inset-0">
      <EmptyState tone="problem" icon={FileWarning} title={what ?? error}>
        {more.join(" ")}
      </EmptyState>
    </div>
  );
}
