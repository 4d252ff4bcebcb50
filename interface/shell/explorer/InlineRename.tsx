/*
 * Shows a text field that begins with the old name, focused and selected so that typing replaces
 * it, and hands the outcome to its parent once.
 */
import { useEffect, useRef, useState } from "react";
import { fieldLook } from "../../shared/controls";

/** Takes the place of a row's name. Enter and leaving the field confirm, once; Escape cancels. */
export function InlineRename({
  name,
  onConfirm,
  onCancel,
}: {
  name: string;
  onConfirm(name: string): void;
  onCancel(): void;
}) {
  const [text, setText] = useState(name);
  const field = useRef<HTMLInputElement>(null);
  // A ref takes effect at once, unlike state: if the parent removes the field after Enter or
  // Escape, a blur that follows finds it set and does not confirm.
  const done = useRef(false);
  useEffect(() => {
    field.current?.focus();
    field.current?.select();
  }, []);

  function finish(work: () => void): void {
    if (done.current) return;
    done.current = true;
    work();
  }

  return (
    <input
      ref={field}
      aria-label="New name"
      spellCheck={false}
      value={text}
      onChange={(event) => setText(event.target.value)}
      onBlur={() => finish(() => onConfirm(text))}
      onKeyDown={(event) => {
        event.stopPropagation();
        if (event.key === "Enter") finish(() => onConfirm(text));
        if (event.key === "Escape") finish(onCancel);
      }}
      className={`${fieldLook} h-6 min-w-0 flex-1 px-1!`}
    />
  );
}
