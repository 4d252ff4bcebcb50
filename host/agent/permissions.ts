import type { AssistantPermissions } from "../../bridge/agent";
import type { Home } from "../home";
import { readRecord, writeRecord } from "../records";

type Listener = (permissions: AssistantPermissions) => void;

const listeners = new WeakMap<Home, Set<Listener>>();

/** A missing or damaged record asks before everything. */
export async function getPermissions(home: Home): Promise<AssistantPermissions> {
  const stored = await readRecord(fileOf(home)).catch(() => null);
  return cleaned(stored ?? {});
}

/** Fields that are absent stay as they are. */
export async function setPermissions(
  home: Home,
  fields: Partial<AssistantPermissions>,
): Promise<AssistantPermissions> {
  const permissions = cleaned({ ...(await getPermissions(home)), ...fields });
  await writeRecord(fileOf(home), permissions);
  for (const listener of listeners.get(home) ?? []) listener(permissions);
  return permissions;
}

/** Tells every window of a change, whichever made it. */
export function listenToPermissions(home: Home, listener: Listener): () => void {
  const all = listeners.get(home) ?? new Set();
  listeners.set(home, all.add(listener));
  return () => void all.delete(listener);
}

function cleaned(fields: Partial<AssistantPermissions>): AssistantPermissions {
  const sandboxMode = fields.sandboxMode === "danger-full-access" ? "danger-full-access" : "workspace-write";
  const approvalPolicy = fields.approvalPolicy === "never" ? "never" : "ask";
  return {
    sandboxMode,
    approvalPolicy,
    presetId: PRESETS[`${sandboxMode} ${approvalPolicy}`] ?? "custom",
    extraPackages: textsIn(fields.extraPackages),
    extraHosts: textsIn(fields.extraHosts),
  };
}

const PRESETS: Record<string, string> = {
  "workspace-write ask": "guarded",
  "danger-full-access never": "autonomous",
};

function textsIn(value: unknown): string[] {
  return Array.isArray(value) ? value.filter((entry) => typeof entry === "string") : [];
}

function fileOf(home: Home): string {
  return home.path("permissions.json");
}
