/*
 * Turns the content and caret of a text field into a delayed file search. follow works out the
 * mention being typed, a changed query runs the effect, and the effect fills the results and
 * resets the highlighted row. close drops the mention, which empties the list by the same path.
 */
import { useEffect, useState } from "react";
import { mentionAtCaret, type TypedMention } from "./mentions";

export interface FoundFile {
  name: string;
  /** Relative to the project folder. */
  path: string;
}

/**
 * Should keep its identity between renders: the effect depends on it, so a new function restarts
 * the wait and the search.
 */
export type FileSearch = (query: string) => Promise<FoundFile[]>;

const SEARCH_DELAY = 120;

export interface Mentions {
  typed: TypedMention | null;
  files: FoundFile[];
  isSearching: boolean;
  active: number;
  setActive(index: number): void;
  /** Call after every change of the text or the caret. */
  follow(field: HTMLTextAreaElement): void;
  close(): void;
}

/** Looks for the file that the user begins to name with "@". */
export function useMentions(search: FileSearch | undefined): Mentions {
  const [typed, setTyped] = useState<TypedMention | null>(null);
  const [files, setFiles] = useState<FoundFile[]>([]);
  const [isSearching, setIsSearching] = useState(false);
  const [active, setActive] = useState(0);
  // The effect depends on this string and not on the object, so a mention that only moves is not
  // searched again.
  const query = typed?.query;

  useEffect(() => {
    // An empty query, from a bare "@", is still searched; only a missing mention clears the list.
    if (query === undefined || !search) {
      setFiles([]);
      setIsSearching(false);
      return;
    }
    // Clearing the timer cannot recall a search that has begun. With this flag, a late answer for
    // "a" is dropped once "ab" is wanted.
    let isCurrent = true;
    setIsSearching(true);
    const show = (found: FoundFile[]): void => {
      if (!isCurrent) return;
      setFiles(found);
      setActive(0);
      setIsSearching(false);
    };
    // A failed search ends like one without results, so the spinner does not stay.
    const timer = setTimeout(() => void search(query).then(show, () => show([])), SEARCH_DELAY);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [query, search]);

  const follow = (field: HTMLTextAreaElement): void => {
    const { value, selectionStart, selectionEnd } = field;
    const next = search && selectionStart === selectionEnd ? mentionAtCaret(value, selectionEnd) : null;
    // Returning the old object when nothing changed lets React skip the update.
    setTyped((last) => (last?.start === next?.start && last?.query === next?.query ? last : next));
  };
  return { typed, files, isSearching, active, setActive, follow, close: () => setTyped(null) };
}
