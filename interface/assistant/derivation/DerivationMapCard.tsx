/*
 * Wraps the derivation map in a foldable card with a one-line summary, and offers the same map in
 * a larger dialog. Whether the card appears at all, and whether it starts unfolded, is decided
 * from the size of the graph. The card and the dialog each mount a map of their own, so a step
 * chosen in one is not chosen in the other.
 */
import { ChevronDown, Maximize2 } from "lucide-react";
import { useState } from "react";
import type { DerivationGraph } from "../../../bridge/assistant";
import { classNames, IconButton } from "../../shared/controls";
import { Dialog } from "../../shared/dialogs";
import { DerivationMap } from "./DerivationMap";
import { derivationVisibility } from "./graph";

/** The map of an answer's derivation under its text, when there is one worth drawing. */
export function DerivationMapCard({ graph }: { graph: DerivationGraph | undefined }) {
  // The check lives outside MapCard so that the card's state exists only while there is a graph to
  // show.
  return graph && derivationVisibility(graph) !== "none" ? <MapCard graph={graph} /> : null;
}

function MapCard({ graph }: { graph: DerivationGraph }) {
  // Read only when the card mounts. A later graph neither unfolds nor folds it, so the reader's
  // own choice stays.
  const [isOpen, setIsOpen] = useState(derivationVisibility(graph) === "open");
  const [isLarge, setIsLarge] = useState(false);
  const summary = summaryOf(graph);
  return (
    <section className="overflow-hidden rounded-lg border border-hairline bg-page">
      <header className="flex items-center pr-1.5">
        <button
          type="button"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
          className="flex min-h-9 min-w-0 flex-1 items-center gap-2 px-3 text-left hover:bg-ink/3"
        >
          <ChevronDown
            size={14}
            aria-hidden
            className={classNames("shrink-0 transition-transform duration-150", !isOpen && "-rotate-90")}
          />
          <span className="font-medium whitespace-nowrap">Derivation map</span>
          <span className="truncate text-secondary text-faint">{summary}</span>
        </button>
        {isOpen && <IconButton small icon={Maximize2} label="Open larger" onClick={() => setIsLarge(true)} />}
      </header>
      {isOpen && <DerivationMap graph={graph} />}
      {isLarge && (
        <Dialog title="Derivation map" width="w-[1100px]" flush onClose={() => setIsLarge(false)}>
          <p className="px-4 pt-2 text-secondary text-faint">{summary}</p>
          <div className="min-h-0 overflow-y-auto">
            <DerivationMap graph={graph} large />
          </div>
        </Dialog>
      )}
    </section>
  );
}

/**
 * For 3 results, 2 bases and 1 approximation this gives "3 steps from 2 bases · 1 approximation".
 * Zero counts yield false and are filtered out, except in the first part, which is always shown.
 */
function summaryOf({ counts }: DerivationGraph): string {
  const count = (number: number, name: string): string => `${number} ${name}${number === 1 ? "" : "s"}`;
  return [
    `${count(counts.results, "step")} from ${count(counts.base, "base")}`,
    counts.approximations > 0 && count(counts.approximations, "approximation"),
    counts.failed > 0 && `${counts.failed} failed`,
    counts.implicit > 0 && count(counts.implicit, "guessed link"),
  ]
    .filter(Boolean)
    .join(" · ");
}
