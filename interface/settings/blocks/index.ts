export { SettingsField } from "./SettingsField";
export { SettingsInfoToggle } from "./SettingsInfoToggle";
export { SettingsSection } from "./SettingsSection";
