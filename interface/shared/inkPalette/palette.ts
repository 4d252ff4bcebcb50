import { useEffect, useSyncExternalStore } from "react";
import { bridge } from "../bridge/bridge";
import { classifyInkRole, defaultPens, normalizeInkSlots, type InkRole, type PenSlot } from "./roles";

/** The pens of this window. Canvases, the settings and the tablet's sheet share them. */

const HOST_KEY = "ink_palette";
const LOCAL_KEY = "research_ink_palette";
const CHANGED = "ink-palette-changed";
const MOST_ROLES = 256;

interface LocalPalette {
  slots: unknown;
  /** The palette was edited on this device. */
  authored: boolean;
}

let current: PenSlot[] = normalizeInkSlots(readLocal()?.slots);
const roles = new Map<string, InkRole>();

export function currentInkSlots(): PenSlot[] {
  return current;
}

function adopt(slots: unknown): PenSlot[] {
  current = normalizeInkSlots(slots);
  roles.clear();
  window.dispatchEvent(new CustomEvent(CHANGED, { detail: current }));
  return current;
}

/** Asked for every stroke, so it is remembered until the pens change. */
export function inkRoleOfColour(colour: string | undefined): InkRole {
  const key = colour ?? "";
  const known = roles.get(key);
  if (known) return known;
  if (roles.size > MOST_ROLES) roles.clear();
  const role = classifyInkRole(key, current);
  roles.set(key, role);
  return role;
}

export function inkRoleOfStroke(stroke: { content: { color?: string } }): InkRole {
  return inkRoleOfColour(stroke.content.color || defaultPens[0]?.value);
}

/** Reads the stored pens. On a tablet, those that were edited there win over the PC's. */
export async function readInkPalette(): Promise<{ slots: PenSlot[]; source: "tablet" | "pc" }> {
  const host = (await bridge()
    .loadAppData?.(HOST_KEY)
    .catch(() => null)) as { slots?: unknown; source?: unknown } | null | undefined;
  const local = readLocal();
  const isLocal = bridge().isTabletBridge === true && local?.authored === true;
  const slots = adopt(isLocal ? local.slots : (host?.slots ?? local?.slots));
  return { slots, source: isLocal || host?.source === "tablet" ? "tablet" : "pc" };
}

/** After a tablet has met its PC: pens that were edited on the tablet replace the PC's. */
export async function loadInkPalette(): Promise<PenSlot[]> {
  const local = readLocal();
  if (local?.authored) return (await saveInkPalette(local.slots)).slots;
  const { slots } = await readInkPalette();
  writeLocal({ slots, authored: false });
  return slots;
}

/** `persisted` tells whether the host has them; this window uses them either way. */
export async function saveInkPalette(slots: unknown): Promise<{ slots: PenSlot[]; persisted: boolean }> {
  const used = adopt(slots);
  writeLocal({ slots: used, authored: true });
  const stored = await bridge()
    .saveAppData?.(HOST_KEY, { slots: used })
    .catch(() => false);
  return { slots: used, persisted: stored === true };
}

let isRead = false;

/** The pens, following every change. */
export function useInkPalette(): PenSlot[] {
  useEffect(() => {
    if (isRead) return;
    isRead = true;
    void readInkPalette();
  }, []);
  return useSyncExternalStore(subscribe, currentInkSlots);
}

function subscribe(listener: () => void): () => void {
  window.addEventListener(CHANGED, listener);
  return () => window.removeEventListener(CHANGED, listener);
}

function readLocal(): LocalPalette | null {
  try {
    const stored: unknown = JSON.parse(localStorage.getItem(LOCAL_KEY) ?? "null");
    if (Array.isArray(stored)) return { slots: stored, authored: true };
    return stored as LocalPalette | null;
  } catch {
    return null;
  }
}

function writeLocal(palette: LocalPalette): void {
  try {
    localStorage.setItem(LOCAL_KEY, JSON.stringify(palette));
  } catch {
    // The host keeps them too.
  }
}
