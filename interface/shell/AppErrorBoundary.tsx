/*
 * Catches an error thrown while React draws the children and puts a page with its details and a
 * reload button in their place. `getDerivedStateFromError` switches `render` to that page, then
 * `componentDidCatch` adds the component stack and reports the error. Nothing sets `hasError`
 * back, so the children return only with a new page load. The text from `details` serves both the
 * display and the copy button.
 */
import { TriangleAlert } from "lucide-react";
import { Component, type ErrorInfo, type ReactNode } from "react";
import { reportError } from "../shared/boundary/PaneBoundary";
import { copyText } from "../shared/clipboard/clipboard";
import { Button } from "../shared/controls";

interface CrashState {
  /**
   * Separate from `error` because code can throw null or undefined: that is a crash too, shown
   * without the details section.
   */
  hasError: boolean;
  error: unknown;
  componentStack: string;
  copied: boolean;
}

/** The last resort: stands in for the whole interface until the page is loaded again. */
export class AppErrorBoundary extends Component<{ children: ReactNode }, CrashState> {
  override state: CrashState = { hasError: false, error: null, componentStack: "", copied: false };

  /**
   * React calls this while rendering, so it must stay free of side effects; logging and reporting
   * wait for `componentDidCatch`.
   */
  static getDerivedStateFromError(error: unknown): Partial<CrashState> {
    return { hasError: true, error };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo): void {
    console.error("Uncaught error:", error, info);
    const componentStack = info.componentStack ?? "";
    // The component stack is known only from here on, so this draws the crash page again with the
    // stack added to its details.
    this.setState({ componentStack });
    reportError("render", error, { componentStack });
  }

  /**
   * Empty parts are dropped before joining: a thrown string "boom" without a component stack gives
   * just "boom".
   */
  details(): string {
    const { error, componentStack } = this.state;
    return [
      String(error),
      error instanceof Error ? error.stack : "",
      componentStack && `--- component stack ---${componentStack}`,
    ]
      .filter(Boolean)
      .join("\n");
  }

  /**
   * An arrow function in a field keeps `this` when the button calls it. If copying fails, the
   * label stays as it is.
   */
  copy = async (): Promise<void> => {
    if (!(await copyText(this.details()))) return;
    this.setState({ copied: true });
    setTimeout(() => this.setState({ copied: false }), 1500);
  };

  override render(): ReactNode {
    const { hasError, error, copied } = this.state;
    if (!hasError) return this.props.children;
    return (
      <main className="flex h-full items-center justify-center overflow-y-auto p-6">
        <div
          role="alert"
          className="flex w-full max-w-xl flex-col gap-4 rounded-xl border border-edge bg-page p-6"
        >
          <TriangleAlert size={28} strokeWidth={1.5} aria-hidden className="text-red-700" />
          <h1 className="text-lg font-semibold">Oops! Something went wrong.</h1>
          <p className="text-soft">
            The application encountered an unexpected error. Don't worry, your research data is safe in the
            database.
          </p>
          <Button look="solid" className="self-start" onClick={() => location.reload()}>
            Reload Application
          </Button>
          {error != null && (
            <section aria-label="Error Details" className="flex flex-col gap-2 border-t border-hairline pt-4">
              <header className="flex items-center justify-between">
                <h2 className="font-medium">Error Details</h2>
                <Button small onClick={this.copy}>
                  {copied ? "Copied" : "Copy details"}
                </Button>
              </header>
              <pre
                tabIndex={0}
                className="max-h-56 overflow-auto rounded-md bg-desk p-3 font-mono text-secondary whitespace-pre-wrap"
              >
                {this.details()}
              </pre>
              <p className="text-secondary text-faint">
                This has also been written to the app's log file (Settings → About → Open log folder).
              </p>
            </section>
          )}
        </div>
      </main>
    );
  }
}
