export { walkWithArrows } from "./arrowKeys";
export { Button, type ButtonProps } from "./Button";
export { classNames } from "./classNames";
export { fieldLook, SearchField, SelectField, Switch, TextArea, TextField } from "./fields";
export { IconButton, type IconButtonProps } from "./IconButton";
