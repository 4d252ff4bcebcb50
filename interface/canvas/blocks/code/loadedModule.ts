import { useSyncExternalStore } from "react";

/** A module that loads when it is first needed, and is at hand without waiting from then on. */
export interface LoadedModule<Module> {
  load(): Promise<Module>;
  /** Null until the module is there; asks for it. */
  use(): Module | null;
}

export function loadedModule<Module>(fetchModule: () => Promise<Module>): LoadedModule<Module> {
  let module: Module | null = null;
  const waiting = new Set<() => void>();
  const load = async (): Promise<Module> => {
    module ??= await fetchModule();
    for (const tell of waiting) tell();
    return module;
  };
  const subscribe = (tell: () => void): (() => void) => {
    waiting.add(tell);
    // What stands in for the module simply stays.
    if (!module)
      load().catch((error: unknown) => console.error("[ResearchCanvas] A module did not load.", error));
    return () => waiting.delete(tell);
  };
  return { load, use: () => useSyncExternalStore(subscribe, () => module) };
}
