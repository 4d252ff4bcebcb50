/*
 * Fetches a grammar's editor extension when it is asked for, and drops an answer that arrives
 * after the grammar has changed.
 */
import type { Extension } from "@codemirror/state";
import { useEffect, useState } from "react";
import { loadCodeLanguage, type GrammarName } from "./languages";

const PLAIN: Extension = [];

/** A language's extensions: none until its grammar has arrived. */
export function useCodeLanguage(grammar: GrammarName | undefined): Extension {
  const [loaded, setLoaded] = useState<{ grammar?: GrammarName; extension: Extension }>();
  useEffect(() => {
    let isCurrent = true;
    void loadCodeLanguage(grammar).then((extension) => {
      if (isCurrent) setLoaded({ grammar, extension });
    });
    return () => {
      isCurrent = false;
    };
  }, [grammar]);
  // Until the new grammar arrives, the state still holds the former one's extension, so the
  // grammar stored with it is compared first.
  return loaded?.grammar === grammar ? (loaded?.extension ?? PLAIN) : PLAIN;
}
