/*
 * Types the calls by which a page lists, installs, switches and removes add-ons and engines.
 * Installing works alike for both: a request by id, one answer at the end, and a cancel call with
 * the same id. Progress for both arrives at one callback, where the form of the id tells them
 * apart.
 */
import type { Remover } from "./outcome";

export type ToolEffect = "modify" | "network" | "read" | "none";

/**
 * One shape serves both kinds. `raw` has the form that addonsSaveCustom takes, so a custom add-on
 * can be edited from it and saved again.
 */
export interface Addon {
  id: string;
  kind: "catalog" | "custom";
  label: string;
  description: string;
  status?: {
    kind: "running" | "starting" | "failed" | "not-installed" | "stopped" | "idle";
    message?: string;
  };
  installed: boolean;
  installerAvailable: boolean;
  installLabel?: string;
  installedInfo?: { path?: string; version?: string };
  downloadNote?: string;
  command?: string;
  hosts: string[];
  scope: "user" | "project";
  enabled: boolean;
  errors: string[];
  effects: Record<string, ToolEffect>;
  raw?: CustomAddon;
}

export interface CustomAddon {
  name: string;
  description: string;
  command: string;
  args: string[];
  cwd: string;
  env: Record<string, string>;
  scope: "user" | "project";
  effects: Record<string, ToolEffect>;
}

/**
 * `cancelled` stands apart from `reason`, so a caller can tell a stopped install from a failed
 * one.
 */
interface InstallAnswer {
  ok: boolean;
  cancelled?: boolean;
  reason?: string;
}

export interface AddonsBridge {
  addonsList(request: { projectId: string }): Promise<Addon[]>;
  addonsSetEnabled(request: { id: string; projectId: string; enabled: boolean }): Promise<void>;
  addonsInstall(request: { id: string }): Promise<InstallAnswer>;
  /**
   * Answers nothing about the install itself; how that ended is told by the promise of
   * addonsInstall.
   */
  addonsCancelInstall(request: { id: string }): Promise<void>;
  /** A second save under the same name updates the record. */
  addonsSaveCustom(addon: CustomAddon): Promise<{
    /**
     * `ok` and `connected` are separate, so a caller should not read the one as the other.
     */
    ok: boolean;
    errors?: string[];
    id?: string;
    connected?: boolean;
    tools?: { name: string; description: string; effect: ToolEffect }[];
    reason?: string;
  }>;
  /**
   * Needs the id, which CustomAddon does not have; it comes from addonsList or from the answer to
   * a save.
   */
  addonsRemoveCustom(request: { id: string }): Promise<void>;
  /** `id` is the add-on's, or "engine:" and the engine's. */
  onAddonProgress(
    callback: (progress: { id: string; message: string; bytesDone?: number; bytesTotal?: number }) => void,
  ): Remover;
}

export interface Engine {
  id: string;
  label: string;
  version?: string;
  installed: boolean;
  available: boolean;
  description: string;
  licenseNote: string;
  homepage: string;
}

export interface EnginesBridge {
  enginesList(): Promise<Engine[]>;
  enginesInstall(request: { id: string }): Promise<InstallAnswer>;
  enginesCancelInstall(request: { id: string }): Promise<void>;
  /**
   * Has no `cancelled`, as there is no call to stop an uninstall.
   */
  enginesUninstall(request: { id: string }): Promise<{ ok: boolean; reason?: string }>;
}
