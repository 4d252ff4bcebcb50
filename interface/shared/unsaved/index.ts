export { finishWork } from "./finishWork";
export { guardWindow } from "./guardWindow";
export { registerUnsaved, type AskedWork, type SelfSavingWork, type UnsavedWork } from "./registry";
export { UnsavedArea, useUnsavedWork } from "./useUnsavedWork";
