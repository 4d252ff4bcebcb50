import { create } from "zustand";
import { followFile } from "./followFile";
import * as model from "./tabs";
import type { TabsState, WorkspaceTab } from "./tabs";

/** The one list of open tabs. Components read it; everything changes it through `tabs`. */
export const useTabs = create<TabsState>(() => model.noTabs);

type Operation<Values extends unknown[]> = (state: TabsState, ...values: Values) => TabsState;

function change<Values extends unknown[]>(operation: Operation<Values>): (...values: Values) => void {
  return (...values) => useTabs.setState((state) => operation(state, ...values));
}

/** What can be done to the tabs. These functions never change, so components may hand them on. */
export const tabs = {
  open: change(model.openTab),
  duplicate: change(model.duplicateTab),
  /** At once. Unsaved work is the caller's matter: see `closeTab` in `openThings.ts`. */
  close: change(model.closeTab),
  closeAll: change(() => model.noTabs),
  activate: change(model.setActiveTab),
  update: change(model.updateTab),
  move: change(model.moveTab),
  split: change(model.splitTabs),
  unsplit: change((state) => ({ ...state, split: null })),
  swapSplit: change(model.swapSplit),
  setSplitRatio: change(model.setSplitRatio),
  /** After a file or folder got another path. */
  followFile: change(followFile),
  /** Puts a stored list in place. */
  replace: change((state, list: WorkspaceTab[]) => ({ ...state, tabs: list })),
};
