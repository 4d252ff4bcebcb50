import { useCallback, useEffect, useRef, useState } from "react";
import type { PdfDocumentIndex } from "../document/documentIndex";
import { foldQuery, type PdfFindMatch } from "./matchFindQuery";
import { searchDocument } from "./searchDocument";

/** Reading pages costs; searching what has been read does not. */
const TYPING_PAUSE = 220;

export interface FindState {
  hits: PdfFindMatch[];
  /** The number of the hit gone to last, from 0; -1 when there is none. */
  currentHit: number;
  isSearching: boolean;
  /** The document holds pictures of text only. */
  hasNoText: boolean;
}

const NOTHING: FindState = { hits: [], currentHit: -1, isSearching: false, hasNoText: false };

interface FindOptions {
  index: PdfDocumentIndex | null;
  pageCount: number;
  currentPage(): number;
  goTo(hit: PdfFindMatch): void;
}

export interface Find extends FindState {
  isOpen: boolean;
  query: string;
  setQuery(query: string): void;
  open(): void;
  close(): void;
  /** Goes on by one hit, or back by one, and round at the ends. */
  step(by: 1 | -1): void;
}

/** The find bar's state: it searches while it is open. */
export function useFind({ index, pageCount, currentPage, goTo }: FindOptions): Find {
  const [isOpen, setIsOpen] = useState(false);
  const [query, setQuery] = useState("");
  const [state, setState] = useState(NOTHING);
  const latest = useRef({ currentPage, goTo });
  /** What the view has gone to a hit of. */
  const shownQuery = useRef("");
  useEffect(() => {
    latest.current = { currentPage, goTo };
  });

  useEffect(() => {
    if (!isOpen || !index || pageCount === 0 || foldQuery(query) === "") {
      setState(NOTHING);
      if (!isOpen) shownQuery.current = "";
      return;
    }
    let isCancelled = false;
    let isShown = false;
    const search = async (): Promise<void> => {
      void index.readAll();
      const hasText = await searchDocument({
        index,
        pageCount,
        query,
        from: latest.current.currentPage(),
        isCancelled: () => isCancelled,
        publish(hits, current) {
          // Once a hit was gone to, only the user changes it, also while the search goes on.
          const chosen = isShown ? null : current;
          setState((before) => ({ ...before, hits, currentHit: chosen ?? before.currentHit }));
          if (isShown || current < 0) return;
          isShown = true;
          // A document that was built again is searched again, and stays where it is.
          if (shownQuery.current !== query) latest.current.goTo(hits[current]!);
          shownQuery.current = query;
        },
      });
      if (hasText !== null) setState((before) => ({ ...before, isSearching: false, hasNoText: !hasText }));
    };
    // From the first letter on, or an empty count would flash up while the typing pauses.
    setState((before) => ({ ...before, isSearching: true }));
    const timer = setTimeout(() => void search(), index.isComplete() ? 0 : TYPING_PAUSE);
    return () => {
      isCancelled = true;
      clearTimeout(timer);
    };
  }, [isOpen, query, index, pageCount]);

  const { hits, currentHit } = state;
  const step = useCallback(
    (by: 1 | -1) => {
      if (hits.length === 0) return;
      const next = (currentHit + by + hits.length) % hits.length;
      setState((before) => ({ ...before, currentHit: next }));
      latest.current.goTo(hits[next]!);
    },
    [hits, currentHit],
  );
  return {
    ...state,
    isOpen,
    query,
    setQuery,
    open: useCallback(() => setIsOpen(true), []),
    close: useCallback(() => setIsOpen(false), []),
    step,
  };
}
