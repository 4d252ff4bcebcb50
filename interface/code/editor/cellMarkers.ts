/*
 * Highlights the lines that begin a code cell. A view plugin scans the visible lines, keeps the
 * resulting decorations and hands them to the editor, and a theme gives them their look.
 */
import { RangeSetBuilder, type Extension } from "@codemirror/state";
import { Decoration, EditorView, ViewPlugin, type DecorationSet, type ViewUpdate } from "@codemirror/view";
import { editorAccents, isCellMarkerLine, type CellStyle } from "../../shared/editor";

const marker = Decoration.line({ class: "cm-cellMarker" });

const look = EditorView.theme({
  ".cm-cellMarker": {
    borderTop: `1px solid ${editorAccents.sky.softBorder}`,
    backgroundColor: editorAccents.sky.activeLine,
    fontWeight: "600",
  },
});

/** Sets off the lines that begin a code cell. */
export function cellMarkerDecoration(style: CellStyle | undefined): Extension {
  // Without a cell style the empty list adds neither plugin nor theme.
  return style ? [markerPlugin(style), look] : [];
}

function markerPlugin(style: CellStyle): Extension {
  return ViewPlugin.fromClass(
    class {
      decorations: DecorationSet;
      constructor(view: EditorView) {
        this.decorations = markersIn(view, style);
      }
      update({ docChanged, viewportChanged, view }: ViewUpdate): void {
        // Scrolling counts too, since lines out of view were not scanned.
        if (docChanged || viewportChanged) this.decorations = markersIn(view, style);
      }
    },
    { decorations: ({ decorations }) => decorations },
  );
}

function markersIn(view: EditorView, style: CellStyle): DecorationSet {
  // The builder needs its ranges in ascending order, which walking forward through the visible
  // ranges provides.
  const found = new RangeSetBuilder<Decoration>();
  for (const { from, to } of view.visibleRanges) {
    // Jumps from line to line: one ending at 9 leads to 10. The <= lets an empty document, from 0
    // to 0, be looked at once.
    for (let at = from; at <= to;) {
      const line = view.state.doc.lineAt(at);
      if (isCellMarkerLine(line.text, style)) found.add(line.from, line.from, marker);
      at = line.to + 1;
    }
  }
  return found.finish();
}
