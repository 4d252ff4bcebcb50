export { ConversionActions } from "./ConversionActions";
