import type { AddonsBridge, EnginesBridge } from "./addons";
import type { AgentBridge } from "./agent";
import type { AppDataBridge } from "./appData";
import type { AssistantBridge } from "./assistant";
import type { EmbeddingsBridge } from "./embeddings";
import type { FilesBridge } from "./files";
import type { LatexBridge } from "./latex";
import type { LspBridge } from "./lsp";
import type { NotebooksBridge } from "./notebooks";
import type { PapersBridge } from "./papers";
import type { PdfBridge } from "./pdf";
import type { ProjectsBridge } from "./projects";
import type { PythonBridge } from "./python";
import type { ReferencesBridge } from "./references";
import type { SystemBridge, UpdatesBridge } from "./system";
import type { PcBridgeBridge, SnipBridge } from "./tablets";
import type { TerminalBridge } from "./terminal";

/** Every operation and listener of the contract, but for the two groups. */
export interface BridgeMembers
  extends
    FilesBridge,
    AppDataBridge,
    ProjectsBridge,
    NotebooksBridge,
    LatexBridge,
    PythonBridge,
    TerminalBridge,
    LspBridge,
    PapersBridge,
    PdfBridge,
    AssistantBridge,
    AgentBridge,
    EmbeddingsBridge,
    AddonsBridge,
    EnginesBridge,
    PcBridgeBridge,
    SnipBridge,
    SystemBridge {}

export interface BridgeFlags {
  /** True only when the real host provides the bridge. */
  isDesktop?: boolean;
  isTablet?: boolean;
  isTabletBridge?: boolean;
  isWeb?: boolean;
}

/**
 * What the page finds as `desktopBridge`. A host leaves out what it cannot serve, so every member is
 * tested before it is called, and a missing one is told to the user as a feature that is not there.
 */
export type DesktopBridge = BridgeFlags &
  Partial<BridgeMembers> & {
    updates?: Partial<UpdatesBridge>;
    references?: Partial<ReferencesBridge>;
  };

/** The names of a family's listeners. */
export type ListenerName<Family> = Extract<keyof Family, `on${Capitalize<string>}`>;

/** What listeners of this name are called with. */
export type ListenerArguments<Family, Name extends keyof Family> = Family[Name] extends (
  callback: (...values: infer Values) => void,
) => unknown
  ? Values
  : never;

declare global {
  var desktopBridge: DesktopBridge | undefined;
}
