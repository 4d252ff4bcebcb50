export { chooseAction, confirmAction, promptText } from "./ask";
export { Dialog } from "./Dialog";
