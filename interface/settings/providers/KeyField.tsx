import { TextField } from "../../shared/controls";

/**
 * Takes a key without showing it. It is no password field: browsers offer to store what is typed into
 * those.
 */
export function KeyField({
  label,
  hideLabel,
  placeholder,
  value,
  autoFocus,
  onValue,
}: {
  label: string;
  hideLabel?: boolean;
  placeholder: string;
  value: string;
  autoFocus?: boolean;
  onValue(key: string): void;
}) {
  return (
    <TextField
      label={label}
      hideLabel={hideLabel}
      placeholder={placeholder}
      autoComplete="off"
      autoFocus={autoFocus}
      value={value}
      onChange={(event) => onValue(event.target.value)}
      className="not-placeholder-shown:[-webkit-text-security:disc]"
    />
  );
}
