/*
 * Shows the stored result of a cell: a status line, the printed text, warnings, errors and
 * figures. It works from the block's content alone, so the result of an earlier session appears
 * just like a fresh one. Warnings and errors arrive as one string and are parted at each render.
 * Two actions write back to the canvas: clearing empties the result in the content, and extracting
 * a figure makes an image block with the same source.
 */
import { CircleAlert, ImagePlus, TriangleAlert, X } from "lucide-react";
import type { ReactNode } from "react";
import { Button, classNames, IconButton } from "../../../shared/controls";
import { useCanvas } from "../../state/canvas";
import { Picture } from "../pictures/Picture";
import { formatRunTime, splitWarnings, type CodeCellContent } from "./codeCell";
import { clearOutput } from "./runCodeCell";

/** What the last run of a cell printed, warned of and drew. Nothing before the first run. */
export function CodeOutput({ id, content }: { id: string; content: CodeCellContent }) {
  const canvas = useCanvas();
  // `??` and not `||`: an empty `stdout` is a real answer and must not bring back the text under
  // the older name `output`.
  const printed = content.stdout ?? content.output ?? "";
  const { warnings, errors } = splitWarnings(content.stderr ?? content.error ?? "");
  const { ranAt, ranMs, plots = [], language = "python" } = content;
  // A run that printed nothing still has `ranAt` and so shows its status. A refused run sets no
  // `ranAt`, yet its message in `stderr` is enough. When a run starts, all of these are emptied,
  // so the panel goes away until the result is in.
  if (!ranAt && printed === "" && warnings === "" && errors === "") return null;
  // Cells without `ok` count as succeeded unless there is error text, and `ok: false` fails even
  // without any. Warnings alone do not turn the mark red.
  const hasSucceeded = content.ok !== false && errors === "";
  return (
    <div className="flex flex-col gap-2 rounded-md border border-hairline bg-paper p-2">
      <div
        data-export-ignore
        className="flex items-center gap-2 text-secondary whitespace-nowrap text-faint tabular-nums"
      >
        <span
          aria-hidden
          className={classNames(
            "size-2 shrink-0 rounded-full",
            hasSucceeded ? "bg-emerald-600" : "bg-red-600",
          )}
        />
        <span className="text-soft">{hasSucceeded ? "Succeeded" : "Failed"}</span>
        {typeof ranMs === "number" && <span>{formatRunTime(ranMs)}</span>}
        {ranAt && (
          <span>{new Date(ranAt).toLocaleTimeString([], { hour: "2-digit", minute: "2-digit" })}</span>
        )}
        <span className="flex-1" />
        <IconButton small icon={X} label="Clear output" onClick={() => clearOutput(canvas, id)} />
      </div>
      {printed !== "" && <Printed>{printed}</Printed>}
      {warnings !== "" && (
        <Problem
          title="Warning"
          icon={<TriangleAlert size={13} aria-hidden />}
          look="bg-amber-50 text-amber-900"
        >
          {warnings}
        </Problem>
      )}
      {errors !== "" && (
        <Problem title="Error" icon={<CircleAlert size={13} aria-hidden />} look="bg-red-50 text-red-900">
          {errors}
        </Problem>
      )}
      {plots.map((plot, index) => (
        <div key={index} className="flex flex-col items-end gap-1">
          <Picture source={plot} alt={`Generated Plot ${index + 1}`} className="w-full rounded bg-white">
            <span className="self-start text-secondary text-faint">
              This figure is no longer in its folder.
            </span>
          </Picture>
          <Button
            data-export-ignore
            small
            look="quiet"
            icon={ImagePlus}
            data-tip="Extract this plot as its own block on the page"
            onClick={() =>
              canvas.createBlock("image", { src: plot, caption: `Plot from ${language.toUpperCase()} cell` })
            }
          >
            Extract to page
          </Button>
        </div>
      ))}
    </div>
  );
}

/**
 * Keeps the spaces and line breaks of the text but wraps long lines. Beyond its greatest height it
 * scrolls by itself, so a long printout or traceback does not stretch the block without end.
 */
function Printed({ children }: { children: string }) {
  return (
    <pre className="max-h-96 overflow-auto font-mono text-secondary break-words whitespace-pre-wrap">
      {children}
    </pre>
  );
}

function Problem({
  title,
  icon,
  look,
  children,
}: {
  title: string;
  icon: ReactNode;
  /**
   * Tailwind classes for background and text. Callers write them out in full, because Tailwind
   * finds class names by scanning the source and would miss ones that are put together at run
   * time.
   */
  look: string;
  children: string;
}) {
  return (
    <div className={classNames("rounded px-2 py-1.5", look)}>
      <div className="flex items-center gap-1 text-secondary font-medium">
        {icon} {title}
      </div>
      <Printed>{children}</Printed>
    </div>
  );
}
