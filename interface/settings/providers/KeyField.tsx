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
  onValue,
}: {
  label: string;
  hideLabel?: boolean;
  placeholder: string;
  value: string;
  onValue(key: string): void;
}) {
  return (
    <TextField
      label={label}
      hideLabel={hideLabel}
      placeholder={placeholder}
      autoComplete="off"
      value={value}
      onChange={(event) => onValue(event.target.value)}
      className="not-placeholder-shown:[-webkit-text-security:disc]"
    />
  );
}
