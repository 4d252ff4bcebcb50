export { InkPaletteEditor } from "./InkPaletteEditor";
export {
  currentInkSlots,
  inkRoleOfColour,
  inkRoleOfStroke,
  loadInkPalette,
  readInkPalette,
  saveInkPalette,
  useInkPalette,
} from "./palette";
export {
  defaultPens,
  findDuplicateInkColours,
  inkRolePrintColours,
  inkRoleTable,
  type InkRole,
  type PenSlot,
} from "./roles";
