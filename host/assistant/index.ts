export { askModel, type PlainAnswer, type Question } from "./ask";
export { chooseModel, NoModel, type ChosenModel, type Purpose } from "./choose";
export { loadConfig } from "./config";
export { BrokenOff, modelFailure, refusesContent, refusesTools, settingsFault } from "./failure";
export { runBeforeRequest } from "./preLaunch";
export { callSettings, languageModel, largestFile } from "./providers/languageModel";
export { countUsage } from "./usage";
