export { finishWork } from "./finishWork";
export { guardWindow } from "./guardWindow";
export {
  registerUnsaved,
  unsavedWorks,
  type AskedWork,
  type SelfSavingWork,
  type UnsavedWork,
} from "./registry";
export { Saver, type SaveState } from "./saver";
export { UnsavedArea, useUnsavedWork } from "./useUnsavedWork";
