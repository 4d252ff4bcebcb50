/*
 * Shows the plots of a run as cards that can be saved or opened at full size. Figures holds two
 * indexes, one for the card marked as saved and one for the plot shown large, and FullSize exists
 * only while the latter points to a plot. Saving is left to onSave, whose answer decides whether
 * the mark appears. Card and dialog both get their image address from addressOf.
 */
import { Check, Maximize2, Save, X } from "lucide-react";
import { useEffect, useRef, useState } from "react";
import { Button, IconButton } from "../../../shared/controls";

/**
 * In milliseconds.
 */
const SAVED_SHOWN_FOR = 1800;

interface FiguresProps {
  plots: string[];
  onSave(base64: string, index: number): Promise<boolean>;
}

/** The figures of a run, each to be enlarged or kept. */
export function Figures({ plots, onSave }: FiguresProps) {
  const [saved, setSaved] = useState<number | null>(null);
  const [large, setLarge] = useState<number | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Stops the timer on unmount, so it does not set state for a component that is gone.
  useEffect(() => () => clearTimeout(timer.current), []);

  async function save(index: number): Promise<void> {
    // On false the button keeps saying "Save"; telling the reason is up to onSave.
    if (!(await onSave(plots[index]!, index))) return;
    // An earlier timer would end the new mark too soon: with saves finished at 0 and 1000 ms, it
    // would vanish at 1800 instead of 2800.
    clearTimeout(timer.current);
    setSaved(index);
    timer.current = setTimeout(() => setSaved(null), SAVED_SHOWN_FOR);
  }

  return (
    <>
      {plots.map((plot, index) => (
        <figure
          key={index}
          className="group/figure w-fit max-w-full shrink-0 rounded-lg border border-hairline bg-white"
        >
          <figcaption className="flex h-7 items-center gap-1 pr-1 pl-2 text-[11px] text-faint">
            <span className="flex-1">Figure {index + 1}</span>
            <span className="flex opacity-0 group-focus-within/figure:opacity-100 group-hover/figure:opacity-100 pointer-coarse:opacity-100">
              <Button
                small
                look="quiet"
                icon={saved === index ? Check : Save}
                data-tip="Save this figure into the project"
                onClick={() => void save(index)}
                className="h-6"
              >
                {saved === index ? "Saved" : "Save"}
              </Button>
              <IconButton small icon={Maximize2} label="View full size" onClick={() => setLarge(index)} />
            </span>
          </figcaption>
          <img
            src={addressOf(plot)}
            alt={`Figure ${index + 1}`}
            onClick={() => setLarge(index)}
            // As large as the panel shows at once.
            className="max-h-[max(160px,calc(100cqh-56px))] max-w-full cursor-zoom-in rounded-b-lg"
          />
        </figure>
      ))}
      {large !== null && plots[large] && (
        <FullSize
          address={addressOf(plots[large])}
          name={`Figure ${large + 1}`}
          onClose={() => setLarge(null)}
        />
      )}
    </>
  );
}

function FullSize({ address, name, onClose }: { address: string; name: string; onClose(): void }) {
  const dialog = useRef<HTMLDialogElement>(null);
  // Only showModal gives the dialog its backdrop and lets Escape close it, which an open attribute
  // would not. It needs the mounted element, hence the effect.
  useEffect(() => dialog.current?.showModal(), []);
  return (
    <dialog
      ref={dialog}
      aria-label={name}
      onClose={onClose}
      onClick={(event) => {
        // A click on the backdrop has the dialog itself as its target, as does one on its padding.
        // Clicks on the image or the button come from those elements and do not match.
        if (event.target === dialog.current) onClose();
      }}
      className="m-auto max-h-[92vh] max-w-[92vw] overflow-visible rounded-lg bg-white p-2 backdrop:bg-ink/60"
    >
      <img src={address} alt={name} className="max-h-[calc(92vh-16px)] max-w-full" />
      <IconButton
        icon={X}
        label="Close"
        onClick={onClose}
        className="absolute -top-3 -right-3 border border-edge bg-page shadow"
      />
    </dialog>
  );
}

function addressOf(plot: string): string {
  // A plot that is already a data address stays as it is; bare Base64 is taken as PNG.
  return plot.startsWith("data:") ? plot : `data:image/png;base64,${plot}`;
}
