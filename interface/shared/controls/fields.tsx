/*
 * Form controls that share one look. The text, area and select fields hand their label, hint and
 * error to a common frame, which draws them around the control; an id ties the parts together, so
 * a click on the label reaches the control. The search field and the switch do without that frame,
 * name themselves through ARIA attributes and report plain values instead of events. None of them
 * keeps its value in React state.
 */
import { Search, X } from "lucide-react";
import { useId, type ComponentProps, type ReactNode } from "react";
import { classNames } from "./classNames";
import { IconButton } from "./IconButton";

/** The look of everything that takes typed text. */
export const fieldLook =
  "w-full rounded-md border border-edge bg-page px-2.5 text-control text-ink placeholder:text-faint hover:border-faint focus:border-emerald-600 focus:outline-2 focus:outline-offset-0 focus:outline-emerald-600/25 disabled:bg-desk disabled:opacity-60 aria-invalid:border-red-600";

interface Labelled {
  label: string;
  /** Read out but not shown: for fields whose place says what they are. */
  hideLabel?: boolean;
  /**
   * Gives way to `error`: while one is set, the hint is not drawn.
   */
  hint?: ReactNode;
  error?: string | null;
}

/**
 * Expects a control with the same `id` as its child, since the label points to it. The note below
 * gets that id with a suffix: for `mail` it is `mail-about`, the name the text fields put in
 * `aria-describedby`.
 */
function Frame({
  id,
  label,
  hideLabel,
  hint,
  error,
  children,
}: Labelled & { id: string; children: ReactNode }) {
  return (
    // A hidden label stays in its field: elsewhere it would add to the height of what holds the page.
    <div className="relative flex min-w-0 flex-col gap-1">
      <label htmlFor={id} className={hideLabel ? "sr-only" : "text-secondary font-medium text-soft"}>
        {label}
      </label>
      {children}
      {error ? (
        <p id={`${id}-about`} role="alert" className="text-secondary text-red-700">
          {error}
        </p>
      ) : (
        hint && (
          <p id={`${id}-about`} className="text-secondary text-faint">
            {hint}
          </p>
        )
      )}
    </div>
  );
}

/**
 * The order of the props matters: those before the spread, such as `type`, can be replaced by the
 * caller, while `id` and the ARIA marks after it cannot. `className` is taken out first and joined
 * to the shared look.
 */
export function TextField({
  label,
  hideLabel,
  hint,
  error,
  className,
  ...rest
}: Labelled & ComponentProps<"input">) {
  // Called even when the caller brings an id, because hooks must run in the same order on each
  // render.
  const own = useId();
  const id = rest.id ?? own;
  return (
    <Frame {...{ id, label, hideLabel, hint, error }}>
      <input
        type="text"
        spellCheck={false}
        data-autofocus={rest.autoFocus}
        {...rest}
        id={id}
        aria-invalid={error ? true : undefined}
        aria-describedby={error || hint ? `${id}-about` : undefined}
        className={classNames(fieldLook, "h-8", className)}
      />
    </Frame>
  );
}

/**
 * Built as `TextField` is, with three rows unless the caller sets `rows`. The user can drag its
 * height but not its width.
 */
export function TextArea({
  label,
  hideLabel,
  hint,
  error,
  className,
  ...rest
}: Labelled & ComponentProps<"textarea">) {
  const own = useId();
  const id = rest.id ?? own;
  return (
    <Frame {...{ id, label, hideLabel, hint, error }}>
      <textarea
        rows={3}
        data-autofocus={rest.autoFocus}
        {...rest}
        id={id}
        aria-invalid={error ? true : undefined}
        aria-describedby={error || hint ? `${id}-about` : undefined}
        className={classNames(fieldLook, "resize-y py-1.5 leading-5", className)}
      />
    </Frame>
  );
}

/**
 * The options come as children, and value and change handler go straight to the native select.
 */
export function SelectField({
  label,
  hideLabel,
  hint,
  error,
  className,
  children,
  ...rest
}: Labelled & ComponentProps<"select">) {
  const own = useId();
  const id = rest.id ?? own;
  return (
    <Frame {...{ id, label, hideLabel, hint, error }}>
      <select {...rest} id={id} className={classNames(fieldLook, "h-8 pr-7", className)}>
        {children}
      </select>
    </Frame>
  );
}

/** A field that narrows a list; Escape and its button empty it. */
export function SearchField({
  value,
  onValue,
  label,
  ...rest
}: Omit<ComponentProps<"input">, "value" | "onChange"> & {
  label: string;
  value: string;
  /**
   * Gets the whole new text on typing, and an empty one on clearing.
   */
  onValue(text: string): void;
}) {
  return (
    <div className="relative flex min-w-0 items-center">
      <Search size={14} aria-hidden className="pointer-events-none absolute left-2.5 text-faint" />
      <input
        type="text"
        role="searchbox"
        spellCheck={false}
        aria-label={label}
        placeholder={label}
        data-autofocus={rest.autoFocus}
        {...rest}
        value={value}
        onChange={(event) => onValue(event.target.value)}
        onKeyDown={(event) => {
          // Escape is kept from handlers further up only while there is text to clear. With `abc`
          // typed, the first press empties the field; the next finds it empty and travels on.
          if (event.key === "Escape" && value !== "") {
            event.stopPropagation();
            onValue("");
          }
          // The spread's own handler was replaced above, so it is called here, also for the Escape
          // that cleared the text.
          rest.onKeyDown?.(event);
        }}
        className={classNames(fieldLook, "h-8 pr-8 pl-8", rest.className)}
      />
      {value !== "" && (
        <IconButton icon={X} label="Clear" small onClick={() => onValue("")} className="absolute right-1" />
      )}
    </div>
  );
}

/** Switches one thing on and off at once. */
export function Switch({
  label,
  hideLabel,
  tip,
  hint,
  checked,
  onChange,
  disabled,
}: {
  label: string;
  /** Read out but not shown. */
  hideLabel?: boolean;
  /** Says what a press does. */
  tip?: string;
  hint?: ReactNode;
  checked: boolean;
  /**
   * Gets the wanted state, the opposite of `checked`. The switch moves only once the caller passes
   * that back in.
   */
  onChange(checked: boolean): void;
  disabled?: boolean;
}) {
  // Ties button and label both ways: a click on the label presses the button, and the label's
  // text, hint included, is the button's accessible name.
  const id = useId();
  return (
    <div className="relative flex items-start gap-3">
      <button
        type="button"
        role="switch"
        id={id}
        aria-checked={checked}
        aria-labelledby={`${id}-label`}
        disabled={disabled}
        data-tip={tip}
        onClick={() => onChange(!checked)}
        className="relative mt-px h-[18px] w-8 shrink-0 rounded-full bg-edge transition-colors duration-150 hover:bg-faint disabled:opacity-45 aria-checked:bg-emerald-700"
      >
        <span
          className={classNames(
            "absolute top-0.5 left-0.5 size-3.5 rounded-full bg-white shadow-sm transition-transform duration-150",
            checked && "translate-x-3.5",
          )}
        />
      </button>
      <label id={`${id}-label`} htmlFor={id} className={hideLabel ? "sr-only" : "min-w-0"}>
        <span>{label}</span>
        {hint && <span className="block text-secondary text-faint">{hint}</span>}
      </label>
    </div>
  );
}
