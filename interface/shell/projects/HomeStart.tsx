/*
 * Lays out the start column of the home screen: name and purpose, two large actions, the settings
 * button, the update banner and a footer with the version. It does nothing by itself when
 * something is pressed; each button calls a handler passed in by the parent. The only value it
 * reads on its own is the current version, from the update state.
 */
import { FolderOpen, FolderPlus, Settings, type LucideIcon } from "lucide-react";
import { Button, classNames } from "../../shared/controls";
import { UpdateBanner } from "./UpdateBanner";
import { useUpdateState } from "../../shared/updates/useUpdateState";

/**
 * All three are required, as their buttons are shown in every case.
 */
interface HomeStartProps {
  onCreateProject(): void;
  onOpenFolder(): void;
  onOpenSettings(): void;
}

/** The home's left column: what this is, and the ways to begin. */
export function HomeStart({ onCreateProject, onOpenFolder, onOpenSettings }: HomeStartProps) {
  // While the version is empty or undefined, the footer leaves out its part: "Quillmar — your
  // data…" instead of, say, "Quillmar v1.2.0 — your data…".
  const { currentVersion } = useUpdateState();
  return (
    <div className="flex shrink-0 flex-col gap-7 md:sticky md:top-0 md:w-[260px] md:self-start md:py-14">
      <header className="flex flex-col gap-3">
        <div className="flex items-center gap-3">
          <span
            aria-hidden
            className="flex size-10 items-center justify-center rounded-[10px] bg-ink font-serif text-2xl font-semibold text-paper"
          >
            Q
          </span>
          <h1 className="text-2xl font-semibold tracking-tight">Quillmar</h1>
        </div>
        <p className="text-[14px] leading-5 text-pretty text-soft">
          Write by hand, get LaTeX. Papers, notebooks, code and drafts — all on this machine.
        </p>
      </header>
      <section aria-labelledby="home-start" className="flex flex-col gap-1.5">
        <h2 id="home-start" className="mb-1 text-secondary font-medium text-faint">
          Start
        </h2>
        <StartAction
          icon={FolderPlus}
          label="New project"
          hint="Set up a folder as a workspace"
          primary
          onClick={onCreateProject}
        />
        <StartAction
          icon={FolderOpen}
          label="Open folder"
          hint="Use a folder you already have"
          onClick={onOpenFolder}
        />
        <Button look="quiet" icon={Settings} onClick={onOpenSettings} className="mt-1 justify-start">
          Settings
        </Button>
      </section>
      <UpdateBanner placement="home" />
      <footer className="text-secondary text-faint max-md:hidden">
        Quillmar{currentVersion && ` v${currentVersion}`} — your data stays on this machine.
      </footer>
    </div>
  );
}

/**
 * A wide button with an icon and two lines of text. The icon is hidden from screen readers, so
 * label and hint together form the button's accessible name.
 */
function StartAction({
  icon: Icon,
  label,
  hint,
  primary,
  onClick,
}: {
  /**
   * Renamed to Icon on the way in, because JSX takes a tag in lower case for an HTML element and
   * not for a component.
   */
  icon: LucideIcon;
  label: string;
  hint: string;
  /**
   * Gives the filled green look and a lighter hint that stays readable on it; left out, the button
   * is bordered with a faint hint. Meant for one action in a group, as with "New project" above.
   */
  primary?: boolean;
  onClick(): void;
}) {
  return (
    <button
      type="button"
      onClick={onClick}
      className={classNames(
        "flex items-center gap-3 rounded-lg px-3 py-2.5 text-left",
        primary
          ? "bg-emerald-700 text-white hover:bg-emerald-800 active:bg-emerald-900"
          : "border border-edge bg-page hover:border-faint active:bg-desk",
      )}
    >
      <Icon size={18} strokeWidth={1.75} aria-hidden className="shrink-0" />
      <span>
        <span className="block font-medium">{label}</span>
        <span className={classNames("block text-secondary", primary ? "text-emerald-50" : "text-faint")}>
          {hint}
        </span>
      </span>
    </button>
  );
}
