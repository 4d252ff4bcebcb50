/*
 * Catches an error thrown while a block renders, reports it, and shows a short notice in the
 * block's place. The failure is remembered together with the content that caused it.
 */
import { Component, type ReactNode } from "react";
import { reportError } from "../../../shared/boundary/PaneBoundary";

interface Props {
  /** Another content gets another try. */
  content: unknown;
  children: ReactNode;
}

interface State {
  content: unknown;
  hasFailed: boolean;
}

/** Keeps a block with damaged content from taking the notebook with it. */
export class BlockBoundary extends Component<Props, State> {
  override state: State = { content: null, hasFailed: false };

  static getDerivedStateFromProps({ content }: Props, state: State): State | null {
    // Compared by identity: a re-render with the same object keeps the notice, while an edit that
    // makes a new object clears the failure and renders the children again.
    return content === state.content ? null : { content, hasFailed: false };
  }

  static getDerivedStateFromError(): Pick<State, "hasFailed"> {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown): void {
    reportError("block", error);
  }

  override render(): ReactNode {
    if (!this.state.hasFailed) return this.props.children;
    return <p className="text-control text-faint">This block is damaged. It is kept as it is.</p>;
  }
}
