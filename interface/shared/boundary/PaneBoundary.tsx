/*
 * Catches what a pane's children throw while they render, shows a notice in their place and
 * reports the details to the host. React first derives the error state, which switches the render
 * to the notice, then calls the catch hook, which reports. Errors from event handlers do not come
 * this way and need a direct call to the report function.
 */
import { TriangleAlert } from "lucide-react";
import { Component, type ErrorInfo, type ReactNode } from "react";
import { bridge, messageOf } from "../bridge/bridge";
import { Button } from "../controls/Button";
import { EmptyState } from "../status/EmptyState";

/** Reports a failure to the host's log. Never fails itself. */
export function reportError(
  kind: string,
  error: unknown,
  more?: { componentStack?: string; source?: string },
): void {
  const stack = error instanceof Error ? error.stack : undefined;
  const components = more?.componentStack ? `\n--- component stack ---${more.componentStack}` : "";
  try {
    // The outer `try` takes what is thrown at once, the `catch` on the promise a later rejection.
    bridge()
      .reportRendererError?.({
        kind,
        message: messageOf(error),
        stack: stack === undefined && components === "" ? undefined : (stack ?? "") + components,
        source: more?.source,
      })
      .catch(() => undefined);
  } catch {
    // There is nobody left to tell.
  }
}

/** Keeps a pane that cannot be drawn from taking the rest of the window with it. */
export class PaneBoundary extends Component<{ name: string; children: ReactNode }, { error: unknown }> {
  override state: { error: unknown } = { error: null };

  static getDerivedStateFromError(error: unknown): { error: unknown } {
    // Null in the state means no error, so a thrown null or undefined is replaced; otherwise the
    // failed children would be drawn again.
    return { error: error ?? new Error("Unknown") };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo): void {
    reportError("pane", error, { componentStack: info.componentStack ?? undefined });
  }

  override render(): ReactNode {
    if (this.state.error === null) return this.props.children;
    return (
      <EmptyState
        tone="problem"
        icon={TriangleAlert}
        title={`${this.props.name} cannot be shown`}
        actions={<Button onClick={() => this.setState({ error: null })}>Try again</Button>}
      >
        {messageOf(this.state.error)}
      </EmptyState>
    );
  }
}
