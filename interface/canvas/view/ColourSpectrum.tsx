/*
 * Turns pointer positions on a square and a hue slider into hex colours. Hue, saturation and value
 * live here because hex cannot give them back: every hue at value 0 is the same black. Both
 * controls update this state and report the resulting colour at once.
 */
import { useState, type PointerEvent } from "react";
import { hsvToHex } from "../model/colours";

/** Chooses a colour by hue, saturation and value. */
export function ColourSpectrum({ colour, onChange }: { colour: string; onChange(colour: string): void }) {
  const [hue, setHue] = useState(0);
  const [{ saturation, value }, setPoint] = useState({ saturation: 100, value: 100 });

  const follow = (event: PointerEvent<HTMLDivElement>): void => {
    // Moves also arrive while the pointer merely hovers; without a pressed button they must not
    // change the colour.
    if (event.buttons === 0) return;
    const box = event.currentTarget.getBoundingClientRect();
    // Clamped to 0 to 1, because a captured pointer goes on reporting positions outside the box.
    const fraction = (at: number, start: number, length: number): number =>
      Math.min(1, Math.max(0, (at - start) / length));
    // The vertical axis is flipped, since value is highest at the top. In a box 200 wide and 144
    // high, a point 50 from the left and 36 from the top gives saturation 25 and value 75.
    const point = {
      saturation: Math.round(fraction(event.clientX, box.left, box.width) * 100),
      value: Math.round((1 - fraction(event.clientY, box.top, box.height)) * 100),
    };
    setPoint(point);
    // Uses the local point, as the state still holds the previous one until the next render.
    onChange(hsvToHex(hue, point.saturation, point.value));
  };

  return (
    <div className="flex flex-col gap-2">
      <div
        onPointerDown={(event) => {
          // Keeps the drag coming to this element after the pointer leaves it.
          event.currentTarget.setPointerCapture(event.pointerId);
          follow(event);
        }}
        onPointerMove={follow}
        className="relative h-36 touch-none rounded-md"
        style={{
          background: `linear-gradient(to top, #000, transparent), linear-gradient(to right, #fff, transparent), hsl(${hue} 100% 50%)`,
        }}
      >
        <span
          className="pointer-events-none absolute size-3.5 -translate-1/2 rounded-full border-2 border-white shadow"
          style={{ left: `${saturation}%`, top: `${100 - value}%`, background: colour }}
        />
      </div>
      <input
        type="range"
        aria-label="Hue"
        min={0}
        max={360}
        value={hue}
        onChange={(event) => {
          const next = Number(event.target.value);
          setHue(next);
          onChange(hsvToHex(next, saturation, value));
        }}
        className="h-3 w-full appearance-none rounded-full accent-ink"
        style={{
          background: "linear-gradient(to right, #f00, #ff0, #0f0, #0ff, #00f, #f0f, #f00)",
        }}
      />
    </div>
  );
}
