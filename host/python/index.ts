export { environmentsOf } from "./runner";
export { runnerOf } from "./python";
export type { PythonRun, PythonRunner } from "./runner";
