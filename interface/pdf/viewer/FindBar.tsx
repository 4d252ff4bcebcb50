/*
 * Shows the search field, a hit counter and the step buttons. The query and hits live in the Find
 * object passed in: typing sets the query, keys and buttons step through the hits, and the counter
 * is worked out anew on each render.
 */
import { ChevronDown, ChevronUp, X } from "lucide-react";
import { useEffect, type RefObject } from "react";
import { fieldLook, IconButton } from "../../shared/controls";
import type { Find } from "../find/useFind";

interface FindBarProps {
  find: Find;
  /**
   * The parent owns this ref, so it can reach the input as well.
   */
  field: RefObject<HTMLInputElement | null>;
  onClose(): void;
}

/** Takes the place of the find button while it is open. */
export function FindBar({ find, field, onClose }: FindBarProps) {
  // Runs after mount, when the ref is already filled, so the reader can type at once.
  useEffect(() => startTyping(field.current), [field]);
  const hasHits = find.hits.length > 0;
  return (
    <div role="search" className="flex shrink-0 items-center gap-1">
      <div className="w-[clamp(6rem,28cqw,11rem)] shrink-0">
        <input
          ref={field}
          type="text"
          spellCheck={false}
          aria-label="Find in document"
          placeholder="Find in document"
          value={find.query}
          onChange={(event) => find.setQuery(event.target.value)}
          onKeyDown={(event) => {
            if (event.key === "Enter") find.step(event.shiftKey ? -1 : 1);
            else if (event.key === "Escape") onClose();
            else return;
            // Only Enter and Escape get this far; other keys keep their default action and go on
            // to handlers further up.
            event.preventDefault();
            event.stopPropagation();
          }}
          className={`${fieldLook} h-7`}
        />
      </div>
      <span
        role="status"
        className="min-w-14 px-1 text-center text-secondary whitespace-nowrap text-soft tabular-nums"
      >
        {counterText(find)}
      </span>
      <IconButton
        icon={ChevronUp}
        label="Previous (Shift+Enter)"
        disabled={!hasHits}
        onClick={() => find.step(-1)}
      />
      <IconButton icon={ChevronDown} label="Next (Enter)" disabled={!hasHits} onClick={() => find.step(1)} />
      <IconButton icon={X} label="Close (Esc)" onClick={onClose} />
    </div>
  );
}

/** What is typed next replaces the query. */
export function startTyping(field: HTMLInputElement | null): void {
  field?.focus();
  field?.select();
}

function counterText({ query, hits, currentHit, isSearching, hasNoText }: Find): string {
  // The order matters: an empty query shows nothing, even for a document without text.
  if (query.trim() === "") return "";
  if (hasNoText) return "A scan has no text to search";
  if (isSearching && hits.length === 0) return "…";
  // currentHit counts from 0, so 2 with seven hits so far reads "3/7+" while the search still
  // runs.
  return `${currentHit + 1}/${hits.length}${isSearching ? "+" : ""}`;
}
