import { editorAccents } from "./palette";

/** The terminal's colours, light like the editors. Goes with `editorFontStack`. */
export const terminalTheme = {
  background: "#ffffff",
  foreground: "#24292f",
  cursor: editorAccents.sky.hex,
  cursorAccent: "#ffffff",
  selectionBackground: editorAccents.sky.selection,
  black: "#24292f",
  brightBlack: "#8b949e",
  red: "#cf222e",
  brightRed: "#a40e26",
  green: "#0a7c5a",
  brightGreen: "#046a4e",
  yellow: "#9a6700",
  brightYellow: "#7d4e00",
  blue: "#0969da",
  brightBlue: "#0550ae",
  magenta: "#8250df",
  brightMagenta: "#6639ba",
  cyan: "#0f766e",
  brightCyan: "#0b5c56",
  white: "#6e7781",
  brightWhite: "#24292f",
} as const;
