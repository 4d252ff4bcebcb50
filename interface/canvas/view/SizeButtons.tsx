/**
 * Draws a controlled row of buttons: the caller holds the chosen size, and a click only reports
 * the size of its entry. That size is also the React key and the mark of the pressed button, so
 * the entries of one list must differ in size.
 */
interface Size {
  label: string;
  size: number;
}

/** A row of dots to choose a size by. */
export function SizeButtons({
  sizes,
  value,
  name,
  dot,
  colour,
  onChange,
}: {
  sizes: Size[];
  value: number;
  name(size: Size): string;
  /** The dot's width in pixels. */
  dot(size: number): number;
  colour: string;
  onChange(size: number): void;
}) {
  return (
    <div className="flex shrink-0 items-center">
      {sizes.map((entry) => (
        <button
          key={entry.size}
          type="button"
          aria-label={name(entry)}
          data-tip={name(entry)}
          aria-pressed={value === entry.size}
          onClick={() => onChange(entry.size)}
          className="flex size-7 items-center justify-center rounded-md hover:bg-ink/6 aria-pressed:bg-ink/10 pointer-coarse:size-10"
        >
          <span
            className="rounded-full"
            style={{ width: dot(entry.size), height: dot(entry.size), background: colour }}
          />
        </button>
      ))}
    </div>
  );
}
