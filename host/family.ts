import type { BridgeMembers, ListenerArguments, ListenerName } from "../bridge";
import type { Home } from "./home";
import type { JsonText } from "./jsonText";

type Awaitable<Value> = Value | Promise<Value>;

/** The operations of a family as the host serves them: each may answer at once or later. */
export type Operations<Bridge> = {
  [Name in Exclude<keyof Bridge, ListenerName<Bridge>>]: Bridge[Name] extends (
    ...values: infer Values
  ) => infer Answer
    ? (...values: Values) => Awaitable<Awaited<Answer> | JsonText<Awaited<Answer>>>
    : never;
};

/** One open window of the interface. What belongs to a window ends with it. */
export interface Page {
  id: string;
  home: Home;
  /** The project this window works in; null before one is opened. */
  project: { id: string; folder: string } | null;
  /** Calls the window's listeners of this name. */
  emit<Name extends ListenerName<BridgeMembers>>(
    name: Name,
    ...values: ListenerArguments<BridgeMembers, Name>
  ): void;
  /** Bytes on their way to the window; a source that can pause does so while this is large. */
  waiting(): number;
  /** Runs when the window is gone for good, not when its connection is only interrupted. */
  onLeave(work: () => void | Promise<void>): void;
}

/**
 * One part of the contract as the host serves it. Operations that are left out don't exist for the
 * page, which then takes its "not available" path.
 */
export interface Family<Bridge> {
  /** For the members of a nested group, such as `updates`. */
  group?: "updates" | "references";
  listeners?: ListenerName<Bridge>[];
  open(page: Page): Partial<Operations<Bridge>>;
}
