export { Menu, MenuArea, type MenuEntry } from "./Menu";
export { Popover } from "./Popover";
