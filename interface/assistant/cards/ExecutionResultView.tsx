/*
 * Lays out the outcome of a Python run from top to bottom: console output, plots, HTML pages, then
 * animations. Plots arrive as base64 data inside the result, whereas pages and animations are
 * paths that `addressOf` turns into addresses the window can load. `Made` frames those saved
 * files, and `Console` brings both shapes of an error into one.
 */
import type { PythonRunResult } from "../../../bridge/python";
import { joinPath } from "../../../bridge/rules/paths";
import { bridge } from "../../shared/bridge/bridge";

/** What a run printed, and the figures, pages and films that it made. */
export function ExecutionResultView({ result, projectDir }: { result: PythonRunResult; projectDir: string }) {
  // Paths are joined to the project folder if there is one and passed on unchanged otherwise. A
  // bridge without `getFileUrl` gives an empty address.
  const addressOf = (path: string): string =>
    bridge().getFileUrl?.(projectDir ? joinPath(projectDir, path) : path) ?? "";
  return (
    <div className="flex flex-col gap-3">
      <Console result={result} />
      {result.plots?.map((plot, index) => (
        <figure key={index} className="group/plot relative overflow-hidden rounded-lg border border-hairline">
          <img src={`data:image/png;base64,${plot}`} alt="Plot" className="w-full bg-white" />
          <figcaption className="absolute top-2 right-2 rounded bg-ink/75 px-1.5 py-0.5 text-[11px] text-paper opacity-0 group-hover/plot:opacity-100">
            Figure {index + 1}
          </figcaption>
        </figure>
      ))}
      {result.html_plots_saved?.map((path, index) => (
        <Made key={path} title={`Interactive Visualization ${index + 1}`} kind="Plotly / HTML">
          <iframe src={addressOf(path)} title={path} sandbox="allow-scripts" className="h-[400px] w-full" />
        </Made>
      ))}
      {result.animations_saved?.map((path, index) => {
        // A GIF plays in an image element, while other animations need a video element with
        // controls. The test is case-sensitive.
        const isGif = path.endsWith(".gif");
        return (
          <Made
            key={path}
            title={`Scientific Animation ${index + 1}`}
            kind={isGif ? "Wolfram / GIF" : "Manim Engine"}
          >
            {isGif ? (
              <img src={addressOf(path)} alt="Animation" className="w-full" />
            ) : (
              <video src={addressOf(path)} controls className="aspect-video w-full bg-ink" />
            )}
          </Made>
        );
      })}
    </div>
  );
}

/**
 * The children sit directly under the header without padding, so a page or film fills the full
 * width of the frame.
 */
function Made({ title, kind, children }: { title: string; kind: string; children: React.ReactNode }) {
  return (
    <section className="overflow-hidden rounded-lg border border-hairline bg-page">
      <header className="flex justify-between gap-3 border-b border-hairline px-3 py-1.5">
        <h4 className="font-medium">{title}</h4>
        <span className="text-secondary text-faint">{kind}</span>
      </header>
      {children}
    </section>
  );
}

function Console({ result: { stdout, stderr, error } }: { result: PythonRunResult }) {
  // A run that printed nothing and did not fail gets no empty dark box.
  if (!stdout && !stderr && !error) return null;
  // An error may be a plain string or an object with its parts. The string becomes the message,
  // with an empty type and no traceback; a missing error becomes {} because destructuring
  // undefined would throw.
  const { type, message, traceback } =
    typeof error === "string" ? { type: "", message: error, traceback: "" } : (error ?? {});
  return (
    <div className="max-h-80 overflow-auto rounded-lg bg-stone-900 p-3 font-mono text-secondary break-words whitespace-pre-wrap text-stone-100 select-text">
      {stdout}
      {stderr && <div className="text-red-300">{stderr}</div>}
      {error && (
        <div className="text-red-300">
          <h4>Runtime Error: {type}</h4>
          <strong>{message}</strong>
          {traceback && (
            <pre className="mt-1 text-[11px] whitespace-pre-wrap text-stone-300">{traceback}</pre>
          )}
        </div>
      )}
    </div>
  );
}
