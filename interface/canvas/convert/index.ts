import type { SelectionActions } from "../slots";

/** From "Keep as figure" to "Copy LaTeX". */
export const ConversionActions: SelectionActions | null = null;
