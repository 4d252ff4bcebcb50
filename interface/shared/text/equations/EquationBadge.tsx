/*
 * Shows an equation's label as a focusable badge, with an explanation beside it while the pointer
 * or the focus is on it. The badge is measured when it opens, `placeBeside` turns that rectangle
 * into window coordinates, and the one state `place` both opens and positions the explanation,
 * with null for closed. Wording and colours come from one `badgeModel` result that badge and
 * explanation share.
 */
import { useEffect, useState } from "react";
import { createPortal } from "react-dom";
import { classNames } from "../../controls/classNames";
import { badgeModel, type BadgeModel, type ProvenanceEntry } from "./provenance";

const WIDTH = 300;
const GAP = 8;
/** Nearer to the top of the window the explanation stands below the badge. */
const ROOM_ABOVE = 190;

/** The name of a display equation beside it, coloured by what its checks found. */
export function EquationBadge({
  label,
  entry,
  cite,
  pending = false,
}: {
  label: string;
  entry: ProvenanceEntry | undefined;
  /** The step that the equation itself names. */
  cite: string | null;
  pending?: boolean;
}) {
  const [place, setPlace] = useState<Place | null>(null);
  const model = badgeModel(entry, label, pending);
  const open = (badge: Element): void => setPlace(placeBeside(badge.getBoundingClientRect()));
  const close = (): void => setPlace(null);
  return (
    <>
      <span
        tabIndex={0}
        data-eq-label={label}
        role="note"
        aria-label={model.title}
        onPointerEnter={(event) => open(event.currentTarget)}
        onPointerLeave={close}
        onFocus={(event) => open(event.currentTarget)}
        onBlur={close}
        className={classNames(
          "min-w-[3.6em] shrink-0 cursor-help text-right font-mono text-[11px] whitespace-nowrap tabular-nums select-all group-hover/equation:opacity-100",
          model.tone,
        )}
      >
        ({label})
      </span>
      {place && <Explanation {...{ label, model, cite, place, close }} />}
    </>
  );
}

/**
 * Anchored by its top when below the badge and by its bottom when above, so the height of the box
 * need not be known.
 */
type Place = { left: number; top: number } | { left: number; bottom: number };

/**
 * The right edges line up unless the box would come nearer than `GAP` to a side of the window; if
 * the window is too narrow for both, the left margin wins. In a window of 1000 by 800, a badge
 * with right 980 and top 400 gives left 680 and bottom 408.
 */
export function placeBeside(badge: Pick<DOMRect, "top" | "right" | "bottom">): Place {
  const left = Math.max(GAP, Math.min(badge.right - WIDTH, window.innerWidth - WIDTH - GAP));
  return badge.top < ROOM_ABOVE
    ? { left, top: badge.bottom + GAP }
    : { left, bottom: window.innerHeight - badge.top + GAP };
}

function Explanation({
  label,
  model,
  cite,
  place,
  close,
}: {
  label: string;
  model: BadgeModel;
  cite: string | null;
  place: Place;
  close(): void;
}) {
  // A fixed box would stay behind when the page moves, so scrolling or resizing closes it. Capture
  // is needed because the scroll events of inner containers do not bubble up to the window. There
  // is no dependency list: `close` is a new function at each render of the badge, and the
  // listeners are renewed with it.
  useEffect(() => {
    window.addEventListener("scroll", close, true);
    window.addEventListener("resize", close);
    return () => {
      window.removeEventListener("scroll", close, true);
      window.removeEventListener("resize", close);
    };
  });
  const { accent } = model;
  // Rendered into the body, so that the overflow or transform of an ancestor neither clips nor
  // shifts the fixed box.
  return createPortal(
    <div
      role="tooltip"
      style={{ ...place, width: WIDTH }}
      className="pointer-events-none fixed z-[100] flex flex-col gap-1.5 rounded-lg border border-edge bg-page p-3 text-secondary text-ink shadow-lg shadow-ink/10"
    >
      <p className="flex items-center gap-2">
        <span
          className={classNames(
            "rounded px-1.5 py-0.5 text-[10.5px] font-semibold tracking-wide",
            accent?.chip ?? "bg-ink/6 text-soft",
          )}
        >
          {model.headline}
        </span>
        <span className="font-mono text-faint">({label})</span>
      </p>
      <p>{model.explanation}</p>
      {model.detail && <p className="text-soft">{model.detail}</p>}
      {cite && (
        <p className={classNames("border-l-2 pl-2 font-mono", accent?.frame ?? "border-edge")}>{cite}</p>
      )}
      <p className="border-t border-hairline pt-1.5 text-faint">
        Say “expand ({label})” in the chat to work on this equation.
      </p>
    </div>,
    document.body,
  );
}
