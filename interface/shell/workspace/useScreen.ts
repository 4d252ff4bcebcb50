import { create } from "zustand";

interface ScreenState {
  /** Until the last session is back. */
  isRestoring: boolean;
  /** The projects home is in front, also while a project is open behind it. */
  isHome: boolean;
  isSidebarShown: boolean;
}

export const useScreen = create<ScreenState>(() => ({
  isRestoring: true,
  isHome: true,
  isSidebarShown: true,
}));

export function showHome(): void {
  useScreen.setState({ isHome: true });
}

export function showWorkspace(): void {
  useScreen.setState({ isHome: false });
}
