export { ExportActions, ShareLastExport } from "./ExportActions";
