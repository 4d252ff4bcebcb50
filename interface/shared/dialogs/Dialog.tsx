import { X } from "lucide-react";
import { useId, useLayoutEffect, useRef, type ReactNode } from "react";
import { classNames } from "../controls/classNames";
import { IconButton } from "../controls/IconButton";

/**
 * A modal dialog. The browser keeps the focus inside, gives it back at the end and closes it on Escape.
 * Mounted means open.
 */
export function Dialog({
  title,
  onClose,
  children,
  actions,
  width = "w-[440px]",
  flush,
  keepOpen,
}: {
  title: string;
  onClose(): void;
  children: ReactNode;
  /** Buttons at the foot, the main one last. */
  actions?: ReactNode;
  width?: string;
  /** The content has its own spacing and scrolling. */
  flush?: boolean;
  /** A press beside the dialog does not close it: there is work in it. */
  keepOpen?: boolean;
}) {
  const id = useId();
  const dialog = useRef<HTMLDialogElement>(null);
  // Closed while it is still in the page: only then does the focus go back to where it was.
  useLayoutEffect(() => {
    const element = dialog.current;
    if (element && !element.open) element.showModal();
    // Fields with `autoFocus` were focused while the dialog was still closed, which does nothing.
    element?.querySelector<HTMLElement>("[data-autofocus=true]")?.focus();
    return () => element?.close();
  }, []);
  return (
    <dialog
      ref={dialog}
      aria-labelledby={id}
      onCancel={(event) => {
        event.preventDefault();
        onClose();
      }}
      // A press that starts on the backdrop closes; one that only ends there, after marking text, does not.
      onPointerDown={(event) => {
        if (event.target === dialog.current && !keepOpen) onClose();
      }}
      onKeyDown={(event) => event.stopPropagation()}
      className={classNames(
        "m-auto max-h-[min(86vh,860px)] max-w-[calc(100vw-32px)] flex-col overflow-clip rounded-xl border border-edge bg-paper text-control text-ink shadow-2xl shadow-ink/20 backdrop:bg-ink/25 open:flex",
        width,
      )}
    >
      <header className="flex shrink-0 items-center justify-between gap-4 border-b border-hairline py-2 pr-2 pl-4">
        <h2 id={id} className="truncate text-[14px] font-semibold">
          {title}
        </h2>
        <IconButton icon={X} label="Close" onClick={onClose} />
      </header>
      <div className={classNames("min-h-0 flex-1", flush ? "flex flex-col" : "overflow-y-auto p-4")}>
        {children}
      </div>
      {actions && (
        <footer className="flex shrink-0 justify-end gap-2 border-t border-hairline px-4 py-3">
          {actions}
        </footer>
      )}
    </dialog>
  );
}
