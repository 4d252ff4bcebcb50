/*
 * Offers the palette's slots as pens and opens the full picker for other colours. The chosen
 * colour lives in the canvas store, and choosing one there also switches to the pen tool. The
 * store keeps a plain colour rather than a slot, so an effect carries the pen over when the
 * palette changes.
 */
import { Palette } from "lucide-react";
import { useEffect, useRef } from "react";
import { classNames } from "../../shared/controls";
import { inkRoleTable, useInkPalette } from "../../shared/inkPalette";
import { Popover } from "../../shared/menus";
import { useCanvas, useCanvasState } from "../state/canvas";
import { ColourPicker } from "./ColourPicker";

/** The five pens, and every other colour. */
export function PenBar() {
  const { store } = useCanvas();
  const slots = useInkPalette();
  const penColour = useCanvasState((state) => state.penColour);
  const isPen = useCanvasState((state) => state.tool === "pen");
  // The palette as the effect last saw it, needed to tell which slot the pen's colour came from.
  const previous = useRef(slots);

  // The pen in hand changes with its slot; a colour of one's own stays.
  useEffect(() => {
    // With a pen of "#111" from the third slot, a palette whose third slot is now "#eee" makes the
    // pen "#eee". A colour found in no slot gives index -1, so next is undefined and the pen is
    // left alone. The colour is read from the store so that picking a pen does not run the effect.
    const index = previous.current.findIndex((slot) => slot.value === store.getState().penColour);
    const next = slots[index]?.value;
    // Updated even when the pen stays, so that the next change is compared with this palette.
    previous.current = slots;
    if (next) store.setState({ penColour: next });
  }, [slots, store]);

  const choose = (colour: string): void => store.setState({ penColour: colour, tool: "pen" });
  // Decides whether the palette button is filled with the pen's colour, as no slot can then show
  // it as chosen.
  const isOwnColour = !slots.some((slot) => slot.value === penColour);
  return (
    <div className="flex shrink-0 items-center">
      {slots.map((slot) => {
        // A role the table does not know falls back to the body text label.
        const role = inkRoleTable.find((known) => known.role === slot.role)?.label ?? "Body text";
        const name = `${slot.label} — ${role}`;
        return (
          <button
            key={slot.id}
            type="button"
            aria-label={name}
            data-tip={name}
            aria-pressed={isPen && slot.value === penColour}
            onClick={() => choose(slot.value)}
            className="group flex size-7 items-center justify-center rounded-md hover:bg-ink/6 pointer-coarse:size-10"
          >
            <span
              className="size-4 rounded-full ring-offset-2 ring-offset-paper group-aria-pressed:ring-2 group-aria-pressed:ring-ink/70"
              style={{ background: slot.value }}
            />
          </button>
        );
      })}
      <Popover
        label="Rich Color Palette"
        className="w-80 p-3"
        trigger={
          <button
            type="button"
            aria-label="Rich Color Palette"
            data-tip="Rich Color Palette"
            style={isOwnColour ? { background: penColour } : undefined}
            className={classNames(
              "ml-0.5 flex size-7 items-center justify-center rounded-md hover:bg-ink/6 pointer-coarse:size-10",
              isOwnColour ? "text-white" : "text-soft",
            )}
          >
            <Palette size={16} strokeWidth={1.75} aria-hidden />
          </button>
        }
      >
        {(close) => <ColourPicker colour={penColour} onChange={choose} onClose={close} />}
      </Popover>
    </div>
  );
}
