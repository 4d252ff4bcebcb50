/*
 * Shows a row for each pen, with its colour and role, and hands the complete new list to its owner
 * at every edit. It holds no copy of the pens, so an edit becomes visible when the owner passes
 * the new list back in. Choosing a role swaps it with the pen that had it, while a repeated colour
 * is let through and marked at the later pen.
 */
import { Button, classNames, SelectField } from "../controls";
import { defaultPens, findDuplicateInkColours, inkRoleTable, type InkRole, type PenSlot } from "./roles";

/** Edits the five pens. It only reports new ones; whoever shows it saves them. */
export function InkPaletteEditor({
  slots,
  onChange,
  variant = "panel",
}: {
  slots: PenSlot[];
  /**
   * Gets the whole list rather than the one pen that changed. Two pens in it may share a colour.
   */
  onChange(slots: PenSlot[]): void;
  /** "sheet" is the compact form. */
  variant?: "panel" | "sheet";
}) {
  // Maps a later pen to the first one with its colour, both counted from 0. If pens 1 and 3 are
  // alike it holds 2 → 0, so the third row carries the message and the first stays unmarked.
  const repeated = new Map(
    findDuplicateInkColours(slots).map(({ index, firstIndex }) => [index, firstIndex]),
  );
  // Builds a new array and a new object for the edited pen, because the list belongs to the owner
  // and must not be altered in place.
  const change = (index: number, patch: Partial<PenSlot>): PenSlot[] =>
    slots.map((slot, at) => (at === index ? { ...slot, ...patch } : slot));

  // Roles change places, so that each pen keeps one of its own.
  const giveRole = (index: number, role: InkRole): void => {
    // Looked up before the change, since afterwards two pens would have the role. It is -1 when no
    // pen has it, and then no other pen is touched.
    const holder = slots.findIndex((slot) => slot.role === role);
    const old = slots[index]?.role;
    // With pen 2 on "emphasis" and pen 3 on "note", giving "note" to pen 2 hands "emphasis" to pen
    // 3. The edited pen itself is left out of the second step, or it would get its old role back.
    onChange(
      change(index, { role }).map((slot, at) =>
        at === holder && at !== index && old ? { ...slot, role: old } : slot,
      ),
    );
  };

  return (
    <section className="flex flex-col gap-3">
      <h3 className="text-[14px] font-semibold">Handwriting colour roles</h3>
      <p className="text-secondary text-soft">
        These are the four quick pens in the notebook toolbar. The pen you write with is the markup: when a
        page is transcribed into LaTeX, its colour decides whether a line becomes a section, a subsection,
        ordinary prose, or an instruction meant only for the assistant. Any other colour you pick from the
        full palette is matched to the nearest role, and falls back to body text when it is close to none of
        them.
      </p>
      <ul className="flex flex-col divide-y divide-hairline rounded-lg border border-hairline bg-page">
        {slots.map((slot, index) => {
          // May be 0, for the first pen, so it is compared with undefined below and not tested for
          // being truthy.
          const first = repeated.get(index);
          const number = index + 1;
          return (
            <li key={slot.id} className="flex items-start gap-3 p-3">
              <input
                type="color"
                title={`Pen ${number} colour`}
                aria-label={`Pen ${number} colour`}
                value={slot.value}
                onChange={(event) => onChange(change(index, { value: event.target.value.toLowerCase() }))}
                className="size-8 shrink-0 rounded-md border border-edge bg-page p-0.5"
              />
              <span className="w-12 shrink-0 pt-1.5 text-soft">Pen {number}</span>
              <div className="min-w-0 flex-1">
                <SelectField
                  label={`Pen ${number} role`}
                  hideLabel
                  value={slot.role}
                  onChange={(event) => giveRole(index, event.target.value as InkRole)}
                  hint={inkRoleTable.find(({ role }) => role === slot.role)?.hint}
                  error={
                    first === undefined
                      ? null
                      : `Same colour as Pen ${first + 1}. Give this pen its own colour — two pens sharing one means this role can never be drawn.`
                  }
                >
                  {inkRoleTable.map(({ role, label }) => (
                    <option key={role} value={role}>
                      {label}
                    </option>
                  ))}
                </SelectField>
              </div>
              {variant === "panel" && (
                <span
                  className={classNames(
                    "shrink-0 pt-1 text-reading italic",
                    first !== undefined && "line-through",
                  )}
                  style={{ color: slot.value }}
                >
                  Sample ink
                </span>
              )}
            </li>
          );
        })}
      </ul>
      <p className="text-secondary text-soft">
        Strokes already on a page keep the colour they were drawn in, so changing a role here changes what
        that <em>existing</em> ink means. Blocks whose meaning actually moved are re-transcribed once on the
        next sync; everything else is left alone.
      </p>
      <Button small className="self-start" onClick={() => onChange([...defaultPens])}>
        Restore defaults
      </Button>
    </section>
  );
}
