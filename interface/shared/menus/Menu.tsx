import { ChevronRight, type LucideIcon } from "lucide-react";
import { ContextMenu, DropdownMenu } from "radix-ui";
import type { ComponentType, ReactElement, ReactNode } from "react";
import { classNames } from "../controls/classNames";

export type MenuEntry =
  | {
      label: string;
      icon?: LucideIcon | ComponentType<{ size?: number }>;
      /** A second line that says what the entry does. */
      about?: string;
      /** Shown at the right end, such as a shortcut. */
      hint?: string;
      /** Said when the pointer rests on the entry, also on a disabled one. */
      tip?: string;
      checked?: boolean;
      disabled?: boolean;
      danger?: boolean;
      /** Keeps the menu open after the choice. */
      stay?: boolean;
      onSelect(): void;
    }
  | {
      label: string;
      about?: string;
      icon?: LucideIcon;
      tip?: string;
      disabled?: boolean;
      entries: MenuEntry[];
    }
  | { heading: string }
  | "divider"
  | false
  | null
  | undefined;

const PANEL =
  "z-50 max-h-(--radix-popper-available-height) min-w-44 overflow-y-auto rounded-lg border border-edge bg-page p-1 text-control text-ink shadow-lg shadow-ink/10";
const ENTRY =
  "flex min-h-7 w-full items-center gap-2 rounded px-2 py-1 outline-none select-none data-disabled:opacity-45 data-highlighted:bg-emerald-700/10 pointer-coarse:min-h-10";

type Parts = typeof DropdownMenu | typeof ContextMenu;

/** A button's menu. The child is the button. */
export function Menu({
  entries,
  children,
  align = "start",
  side,
  onOpenChange,
}: {
  entries: MenuEntry[];
  children: ReactElement;
  align?: "start" | "center" | "end";
  side?: "top" | "bottom" | "left" | "right";
  onOpenChange?(open: boolean): void;
}) {
  return (
    <DropdownMenu.Root onOpenChange={onOpenChange}>
      <DropdownMenu.Trigger asChild>{children}</DropdownMenu.Trigger>
      <DropdownMenu.Portal>
        <DropdownMenu.Content
          align={align}
          side={side}
          sideOffset={4}
          collisionPadding={8}
          onCloseAutoFocus={keepNewFocus}
          className={PANEL}
        >
          {renderEntries(entries, DropdownMenu)}
        </DropdownMenu.Content>
      </DropdownMenu.Portal>
    </DropdownMenu.Root>
  );
}

/** The menu that a right click, a long press or the menu key opens on its child. */
export function MenuArea({
  entries,
  children,
  onOpenChange,
}: {
  /** A function is asked when the menu opens. */
  entries: MenuEntry[] | (() => MenuEntry[]);
  children: ReactElement;
  onOpenChange?(open: boolean): void;
}) {
  return (
    <ContextMenu.Root onOpenChange={onOpenChange}>
      <ContextMenu.Trigger asChild>{children}</ContextMenu.Trigger>
      <ContextMenu.Portal>
        <ContextMenu.Content collisionPadding={8} onCloseAutoFocus={keepNewFocus} className={PANEL}>
          <Lazily entries={entries} />
        </ContextMenu.Content>
      </ContextMenu.Portal>
    </ContextMenu.Root>
  );
}

/** The keyboard goes back to the button, unless the choice has already put it somewhere, such as a new field. */
function keepNewFocus(event: Event): void {
  if (document.activeElement !== document.body) event.preventDefault();
}

function Lazily({ entries }: { entries: MenuEntry[] | (() => MenuEntry[]) }) {
  return renderEntries(typeof entries === "function" ? entries() : entries, ContextMenu);
}

function renderEntries(entries: MenuEntry[], parts: Parts): ReactNode {
  const { Item, Separator, Label, Sub, SubTrigger, SubContent, Portal } = parts as typeof DropdownMenu;
  return entries.map((entry, index) => {
    if (!entry) return null;
    if (entry === "divider") return <Separator key={index} className="mx-1 my-1 h-px bg-hairline" />;
    if ("heading" in entry) {
      return (
        <Label
          key={index}
          className="max-w-64 px-2 pt-1.5 pb-1 text-secondary font-medium text-pretty text-faint"
        >
          {entry.heading}
        </Label>
      );
    }
    const Icon = entry.icon;
    const face = (
      <>
        {Icon && <Icon size={16} />}
        <span className="min-w-0 flex-1 truncate">
          {entry.label}
          {entry.about && (
            <span aria-hidden className="block truncate text-secondary text-faint">
              {entry.about}
            </span>
          )}
        </span>
      </>
    );
    if ("entries" in entry) {
      return (
        <Sub key={index}>
          <SubTrigger
            disabled={entry.disabled}
            data-tip={entry.tip}
            aria-description={entry.about}
            className={ENTRY}
          >
            {face}
            <ChevronRight size={14} aria-hidden className="text-faint" />
          </SubTrigger>
          <Portal>
            <SubContent collisionPadding={8} className={classNames(PANEL, "max-w-80")}>
              {renderEntries(entry.entries, parts)}
            </SubContent>
          </Portal>
        </Sub>
      );
    }
    return (
      <Item
        key={index}
        disabled={entry.disabled}
        data-tip={entry.tip}
        aria-description={entry.about}
        {...(entry.checked === undefined ? {} : { role: "menuitemcheckbox", "aria-checked": entry.checked })}
        onSelect={(event) => {
          if (entry.stay) {
            event.preventDefault();
            entry.onSelect();
          } else {
            // An open menu holds the keyboard, which the choice may want for a new field.
            setTimeout(entry.onSelect);
          }
        }}
        className={classNames(
          ENTRY,
          entry.danger && "text-red-700",
          entry.checked && "font-medium text-emerald-800",
        )}
      >
        {face}
        {entry.hint && <span className="pl-4 text-secondary text-faint">{entry.hint}</span>}
        {entry.checked && <span aria-hidden>✓</span>}
      </Item>
    );
  });
}
