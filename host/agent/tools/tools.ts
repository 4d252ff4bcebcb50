import type { ToolSet } from "ai";
import { changeTools } from "./changeTools";
import type { ToolContext } from "./context";
import { pythonTool } from "./pythonTool";
import { readTools } from "./readTools";

/** What the assistant can do in a project. */
export function toolsFor(context: ToolContext): ToolSet {
  return { ...readTools(context), ...changeTools(context), ...pythonTool(context) };
}
