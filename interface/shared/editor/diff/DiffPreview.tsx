/*
 * Builds a read-only CodeMirror view of the proposed text with its differences from the original
 * marked in place, and reports how large the change is. One effect owns the view: it loads the
 * merge package, creates the editor, sends the counts to `onStats` and scrolls to the first
 * change. New texts, language or tab size destroy that view and build another. As loading is
 * asynchronous, a flag shared with the cleanup stops an outdated build from showing anything.
 */
import { EditorState, type Extension, type Text } from "@codemirror/state";
import { EditorView, lineNumbers } from "@codemirror/view";
import { useEffect, useRef, useState } from "react";
import { messageOf } from "../../bridge/bridge";
import { classNames } from "../../controls";
import { editorPalette } from "../look/palette";

/**
 * A replaced line counts on both sides: changing one line gives 1 added and 1 removed.
 */
export interface DiffStats {
  /** Regions that changed. */
  chunks: number;
  /** In lines. */
  added: number;
  removed: number;
}

interface DiffPreviewProps {
  original: string;
  proposed: string;
  /** Colours and structure. Keep the same list while it does not change. */
  language: Extension;
  tabSize: number;
  /**
   * Called once for each view that is built, also when the texts are equal and all counts are 0.
   */
  onStats?(stats: DiffStats): void;
  /**
   * Only changes the opacity; the view is not rebuilt for it.
   */
  dimmed?: boolean;
}

const look = EditorView.theme({
  "&": { height: "100%" },
  ".cm-scroller": { overflow: "auto" },
  ".cm-activeLine": { backgroundColor: "transparent" },
  "&.cm-merge-b .cm-changedLine": { backgroundColor: "rgba(16, 185, 129, 0.10)" },
  "&.cm-merge-b .cm-changedText": { background: "rgba(16, 185, 129, 0.30)" },
  ".cm-deletedChunk": { backgroundColor: "rgba(244, 63, 94, 0.08)", paddingLeft: "6px" },
  "&.cm-merge-b .cm-deletedChunk .cm-deletedText": { background: "rgba(244, 63, 94, 0.26)" },
  ".cm-changedLineGutter": { background: "#10b981" },
  ".cm-deletedLineGutter": { background: "#f43f5e" },
  ".cm-collapsedLines": {
    color: editorPalette.inkMuted,
    fontSize: "11px",
    background: editorPalette.paperSubtle,
    borderTop: `1px solid ${editorPalette.border}`,
    borderBottom: `1px solid ${editorPalette.border}`,
    // The component's own mark is missing in many fonts.
    "&:before, &:after": { content: '"⋯"' },
  },
});

/** Shows how a proposed text differs from the one that it would replace. */
export function DiffPreview({
  original,
  proposed,
  language,
  tabSize,
  onStats,
  dimmed = false,
}: DiffPreviewProps) {
  const place = useRef<HTMLDivElement>(null);
  const [error, setError] = useState("");
  // Read through a ref so that a new callback on each render does not rebuild the view, which
  // would lose the scroll position.
  const latestOnStats = useRef(onStats);
  useEffect(() => {
    latestOnStats.current = onStats;
  });

  useEffect(() => {
    let isCurrent = true;
    let view: EditorView | undefined;
    async function build(): Promise<void> {
      const { getChunks, getOriginalDoc, unifiedMergeView } = await import("@codemirror/merge");
      // The inputs may have changed or the component may have gone while the package was loading.
      // From here on nothing waits, so the cleanup cannot run before `view` is set.
      if (!isCurrent || !place.current) return;
      const made = new EditorView({
        parent: place.current,
        doc: proposed,
        extensions: [
          lineNumbers(),
          EditorState.readOnly.of(true),
          EditorView.editable.of(false),
          language,
          look,
          EditorState.tabSize.of(tabSize),
          unifiedMergeView({
            original,
            mergeControls: false,
            gutter: true,
            highlightChanges: true,
            syntaxHighlightDeletions: true,
            collapseUnchanged: { margin: 3, minSize: 4 },
          }),
        ],
      });
      view = made;
      const chunks = getChunks(made.state)?.chunks ?? [];
      const old = getOriginalDoc(made.state);
      const { doc } = made.state;
      latestOnStats.current?.({
        chunks: chunks.length,
        added: sum(chunks.map(({ fromB, toB, endB }) => linesIn(doc, fromB, toB, endB))),
        removed: sum(chunks.map(({ fromA, toA, endA }) => linesIn(old, fromA, toA, endA))),
      });
      const [first] = chunks;
      if (first) {
        // Clamped because a chunk's position can lie past the last character, and scrolling needs
        // one inside the document.
        const at = Math.min(first.fromB, doc.length);
        made.dispatch({ effects: EditorView.scrollIntoView(at, { y: "start", yMargin: 48 }) });
      }
    }
    setError("");
    // Catches a failed import as well as an exception while the view is built. A failure that
    // belongs to earlier inputs is dropped.
    build().catch((reason: unknown) => {
      if (isCurrent) setError(messageOf(reason) || "The diff view could not load.");
    });
    return () => {
      isCurrent = false;
      // Still undefined when the package has not arrived; the flag then keeps the view from being
      // made.
      view?.destroy();
    };
  }, [original, proposed, language, tabSize]);

  if (error) return <p className="p-3 text-red-700">Could not show the diff: {error}</p>;
  return <div ref={place} className={classNames("h-full min-h-0", dimmed && "opacity-50")} />;
}

function sum(values: number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

function linesIn(text: Text, from: number, to: number, end: number): number {
  return from === to ? 0 : text.lineAt(Math.min(end, text.length)).number - text.lineAt(from).number + 1;
}
