/*
 * Shows the assistant's permission mode as a pill and switches it on a click. The permissions are
 * asked for once at the start and then follow the host's change events; `modeOf` turns them into
 * the label, the look and the choice that a click will send. Nothing is drawn until they are
 * known.
 */
import { ShieldCheck, SlidersHorizontal, Zap, type LucideIcon } from "lucide-react";
import { useEffect, useState } from "react";
import type { AssistantPermissions } from "../../../bridge/agent";
import { bridge } from "../../shared/bridge/bridge";
import { classNames } from "../../shared/controls";

type Choice = Pick<AssistantPermissions, "sandboxMode" | "approvalPolicy">;

/**
 * Lets the assistant work with full access and without questions; it is the next choice from both
 * "Ask first" and "Custom".
 */
const UNATTENDED: Choice = { sandboxMode: "danger-full-access", approvalPolicy: "never" };
const ASKING: Choice = { sandboxMode: "workspace-write", approvalPolicy: "ask" };

interface Mode {
  label: string;
  tip: string;
  icon: LucideIcon;
  look: string;
  next: Choice;
}

/**
 * The preset id alone decides the mode, while a click sends only the sandbox mode and the approval
 * policy. The id that is shown next is therefore the one in the host's answer.
 */
function modeOf({ presetId, sandboxMode, approvalPolicy }: AssistantPermissions): Mode {
  if (presetId === "guarded") {
    return {
      label: "Ask first",
      tip: "Ask first — the assistant asks before the first time it writes to each file. Click to let it run unattended.",
      icon: ShieldCheck,
      look: "border-emerald-600/30 bg-emerald-50 text-emerald-800 hover:border-emerald-600",
      next: UNATTENDED,
    };
  }
  if (presetId === "autonomous") {
    return {
      label: "Autonomous",
      tip: "Autonomous — the assistant writes files without asking. Click to require approval.",
      icon: Zap,
      look: "border-amber-600/40 bg-amber-50 text-amber-900 hover:border-amber-600",
      next: ASKING,
    };
  }
  // Stands for every other preset id, and names both settings since no label describes them, as in
  // "Custom permissions (workspace-write / never)".
  return {
    label: "Custom",
    tip: `Custom permissions (${sandboxMode} / ${approvalPolicy}). Click for autonomous.`,
    icon: SlidersHorizontal,
    look: "border-hairline bg-page text-soft hover:border-edge",
    next: UNATTENDED,
  };
}

/** Shows whether the assistant asks before it writes, and switches it. */
export function PermissionModeToggle() {
  const [permissions, setPermissions] = useState<AssistantPermissions | null>(null);
  const [isBusy, setIsBusy] = useState(false);
  useEffect(() => {
    bridge()
      .getPermissions?.()
      .then(setPermissions, () => {});
    return bridge().onPermissionsChanged?.(setPermissions);
  }, []);
  if (!permissions) return null;

  const { label, tip, icon: Icon, look, next } = modeOf(permissions);
  async function change(): Promise<void> {
    const set = bridge().setPermissions;
    // On a host without this call a click does nothing, and a second click waits for the first to
    // end.
    if (!set || isBusy) return;
    setIsBusy(true);
    try {
      // The answer is shown rather than the choice that was sent, so the pill tells what the host
      // has settled on.
      setPermissions(await set(next));
    } catch {
      // The old mode stays, and stays shown.
    } finally {
      setIsBusy(false);
    }
  }
  return (
    <button
      type="button"
      disabled={isBusy}
      data-tip={tip}
      onClick={() => void change()}
      className={classNames(
        "flex h-6 items-center gap-1 rounded-full border px-2 text-secondary font-medium disabled:opacity-50",
        look,
      )}
    >
      <Icon size={12} aria-hidden />
      {label}
    </button>
  );
}
