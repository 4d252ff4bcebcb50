/*
 * Lets a colour be picked from a fixed grid, a spectrum, the screen, a typed hex code or a saved
 * favourite. The current colour belongs to the parent: each route ends in onChange, and the choice
 * shows here only once the parent passes it back as a prop. The favourites are held here and
 * mirrored to localStorage, which is read when the picker mounts and written when the star adds a
 * colour.
 */
import { Check, Pipette, Star, X } from "lucide-react";
import { useState } from "react";
import { Button, classNames, fieldLook, IconButton } from "../../shared/controls";
import { colourGrid, defaultFavouriteColours, withFavourite } from "../model/colours";
import { ColourSpectrum } from "./ColourSpectrum";

/**
 * Shared by readFavourites and save. Under another key, lists that people have already stored
 * would no longer be found.
 */
const STORED = "research_canvas_saved_colors";

/** Chromium's picker of any colour on the screen; others have none. */
type ScreenPicker = new () => { open(): Promise<{ sRGBHex: string }> };

/** Chooses any colour. Each choice is reported at once. */
export function ColourPicker({
  colour,
  onChange,
  onClose,
}: {
  colour: string;
  onChange(colour: string): void;
  onClose(): void;
}) {
  const [mode, setMode] = useState<"grid" | "spectrum">("grid");
  const [alpha, setAlpha] = useState(1);
  // Passed uncalled, so storage is read and parsed on the first render only.
  const [favourites, setFavourites] = useState(readFavourites);
  const { EyeDropper } = globalThis as { EyeDropper?: ScreenPicker };

  const pickFromScreen = async (Picker: ScreenPicker): Promise<void> => {
    // The promise rejects when the user cancels with Escape. That becomes null, and the colour
    // stays as it was.
    const picked = await new Picker().open().catch(() => null);
    if (picked) onChange(picked.sRGBHex);
  };
  const save = (): void => {
    const next = withFavourite(favourites, colour);
    // Compares identity, not contents: withFavourite has to hand back the same array when nothing
    // changes, or every press would write again.
    if (next === favourites) return;
    // Set before storage is tried, so the new favourite shows even if the write throws.
    setFavourites(next);
    try {
      localStorage.setItem(STORED, JSON.stringify(next));
    } catch {
      // They last as long as the window.
    }
  };

  return (
    <div className="flex flex-col gap-3">
      <div className="flex items-center gap-1">
        {(["grid", "spectrum"] as const).map((entry) => (
          <Button
            key={entry}
            small
            look="quiet"
            aria-pressed={mode === entry}
            onClick={() => setMode(entry)}
            className="capitalize aria-pressed:bg-ink/8 aria-pressed:text-ink"
          >
            {entry}
          </Button>
        ))}
        <span className="flex-1" />
        {EyeDropper && (
          <IconButton
            small
            icon={Pipette}
            label="Pick color from screen"
            onClick={() => void pickFromScreen(EyeDropper)}
          />
        )}
        <IconButton small icon={X} label="Close" onClick={onClose} />
      </div>
      {mode === "grid" ? (
        <div className="grid grid-cols-10 gap-1">
          {colourGrid.flat().map((entry) => (
            <Swatch key={entry} colour={entry} chosen={colour} onChoose={onChange} />
          ))}
        </div>
      ) : (
        <ColourSpectrum colour={colour} onChange={onChange} />
      )}
      <label className="flex items-center gap-2 text-secondary text-soft">
        Alpha
        <input
          type="range"
          min={0.1}
          max={1}
          step={0.05}
          value={alpha}
          onChange={(event) => setAlpha(Number(event.target.value))}
          className="min-w-0 flex-1 accent-emerald-700"
        />
        <span className="w-9 text-right tabular-nums">{Math.round(alpha * 100)}%</span>
      </label>
      <div className="flex items-center gap-2">
        <span
          className="size-8 shrink-0 rounded-md border border-hairline"
          style={{ background: colour, opacity: alpha }}
        />
        <HexField colour={colour} onChange={onChange} />
        <IconButton icon={Star} label="Save to favorites" onClick={save} />
      </div>
      {favourites.length > 0 && (
        <div className="grid grid-cols-12 gap-1">
          {favourites.map((entry) => (
            <Swatch key={entry} colour={entry} chosen={colour} onChoose={onChange} isRound />
          ))}
        </div>
      )}
    </div>
  );
}

/**
 * Keeps half-typed text apart from the colour in use, so that an incomplete code can stand in the
 * field without being reported.
 */
function HexField({ colour, onChange }: { colour: string; onChange(colour: string): void }) {
  /** What is being typed, until another colour is chosen elsewhere. */
  const [typed, setTyped] = useState<{ text: string; colour: string } | null>(null);
  // The typed text counts only while its recorded colour equals the prop. With "#1a2b3c" in use,
  // typing "1a" shows "1a"; choosing a swatch then changes the prop, and the field shows the
  // swatch's digits instead.
  const shown = typed?.colour === colour ? typed.text : colour.replace(/^#/, "").slice(0, 6);
  return (
    <div className="relative min-w-0 flex-1">
      <span className="absolute top-1.5 left-2.5 text-faint">#</span>
      <input
        aria-label="Hex colour"
        value={shown}
        maxLength={6}
        spellCheck={false}
        onChange={(event) => {
          const text = event.target.value.trim();
          // Three or six hex digits pass, four or five do not. On the way to "aabbcc", "#aab" is
          // reported at the third digit and stays in use until the sixth.
          const isColour = /^([0-9a-f]{3}){1,2}$/i.test(text);
          // Records the colour the parent is about to hold. With the old one, the text would be
          // dropped as soon as the new prop arrived.
          setTyped({ text, colour: isColour ? `#${text}` : colour });
          if (isColour) onChange(`#${text}`);
        }}
        className={classNames(fieldLook, "h-8 pl-5 font-mono")}
      />
    </div>
  );
}

function Swatch({
  colour,
  chosen,
  onChoose,
  isRound,
}: {
  colour: string;
  chosen: string;
  onChoose(colour: string): void;
  isRound?: boolean;
}) {
  // Case is ignored, so "#FFF" matches "#fff", but the short and long forms of one colour do not
  // match.
  const isChosen = colour.toLowerCase() === chosen.toLowerCase();
  return (
    <button
      type="button"
      title={colour}
      aria-label={colour}
      aria-pressed={isChosen}
      onClick={() => onChoose(colour)}
      style={{ background: colour }}
      className={classNames(
        "flex aspect-square w-full items-center justify-center border border-ink/10 aria-pressed:outline-2 aria-pressed:outline-offset-1 aria-pressed:outline-ink/70",
        isRound ? "rounded-full" : "rounded",
      )}
    >
      {isChosen && (
        <Check size={14} strokeWidth={3} aria-hidden className="text-white mix-blend-difference" />
      )}
    </button>
  );
}

function readFavourites(): string[] {
  try {
    // A missing key is parsed as "null", which is no array, and so leads to the defaults without
    // an exception.
    const stored: unknown = JSON.parse(localStorage.getItem(STORED) ?? "null");
    // Entries that are not strings are dropped. An empty stored list is returned as it is, not
    // replaced by the defaults.
    if (Array.isArray(stored)) return stored.filter((entry) => typeof entry === "string");
  } catch {
    // Nothing usable is stored.
  }
  return defaultFavouriteColours;
}
